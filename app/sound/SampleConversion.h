#pragma once
#include <QAudioBuffer>

#include <span>
#include <vector>

namespace kest::qtquick {

/// The buffer's samples as floats of full scale 1, in scratch unless they are floats already. Throws
/// std::invalid_argument for a sample format that no decoder delivers.
std::span<const float> floatSamples(const QAudioBuffer &buffer, std::vector<float> &scratch);

} // namespace kest::qtquick
