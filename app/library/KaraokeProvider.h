#pragma once
#include <QString>

namespace kest::qtquick {

/// The provider code of a karaoke file, from its tags or its name; empty when there is none.
QString karaokeProviderCodeForFile(const QString &path);

} // namespace kest::qtquick
