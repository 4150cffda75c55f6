#pragma once
#include "kest_providers.h"

#include <string>

namespace kest::core {

const KaraokeProvider *findKaraokeProvider(std::string_view code);

/// The code in capitals, or nothing unless it is 1 to 3 ASCII letters or digits.
std::string normalizeProviderCode(std::string_view text);

} // namespace kest::core
