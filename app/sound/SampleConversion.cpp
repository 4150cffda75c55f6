#include "sound/SampleConversion.h"

#include <algorithm>
#include <stdexcept>

namespace kest::qtquick {

namespace {

template <typename Sample>
std::span<const float> converted(const QAudioBuffer &buffer, std::vector<float> &scratch, float zero, float fullScale)
{
    const std::span samples(buffer.constData<Sample>(), std::size_t(buffer.sampleCount()));
    scratch.resize(samples.size());
    std::transform(samples.begin(), samples.end(), scratch.begin(),
                   [=](Sample sample) { return (float(sample) - zero) / fullScale; });
    return scratch;
}

} // namespace

std::span<const float> floatSamples(const QAudioBuffer &buffer, std::vector<float> &scratch)
{
    switch (buffer.format().sampleFormat()) {
    case QAudioFormat::UInt8:
        return converted<quint8>(buffer, scratch, 128, 128);
    case QAudioFormat::Int16:
        return converted<qint16>(buffer, scratch, 0, 32768);
    case QAudioFormat::Int32:
        return converted<qint32>(buffer, scratch, 0, 2147483648.0f);
    case QAudioFormat::Float:
        return {buffer.constData<float>(), std::size_t(buffer.sampleCount())};
    default:
        throw std::invalid_argument("Unsupported audio sample format");
    }
}

} // namespace kest::qtquick
