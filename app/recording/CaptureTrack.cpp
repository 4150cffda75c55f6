#include "recording/CaptureTrack.h"

#include "base/Literals.h"
#include "platform/AudioInputWatch.h"

#include <QtEndian>

namespace kest::qtquick {

/// Sound arrives in lumps of this length.
constexpr std::chrono::microseconds sourceBuffer = 40ms;

std::unique_ptr<CaptureTrack> CaptureTrack::open(const QAudioDevice &device, int sampleRate)
{
    QAudioFormat format;
    format.setSampleFormat(QAudioFormat::Int16);
    format.setChannelCount(1);
    format.setSampleRate(sampleRate);
    if (!AudioInputWatch::catchUp() || AudioInputWatch::isGone(device) || !device.isFormatSupported(format))
        return nullptr;
    auto track = std::make_unique<CaptureTrack>();
    track->m_device = device;
    track->m_source = std::make_unique<QAudioSource>(device, format);
    track->m_source->setBufferSize(format.bytesForDuration(sourceBuffer.count()));
    track->m_stream = track->m_source->start();
    return track->m_stream ? std::move(track) : nullptr;
}

bool CaptureTrack::appendCapturedAudio(qint64 unwrittenFrames)
{
    if (!m_source)
        return true;
    const bool stopped = m_source->state() == QAudio::StoppedState;
    const QByteArray arrived = stopped ? QByteArray() : m_stream->readAll();
    // Asked after reading: by then the sound server may have put another microphone in the place of this one.
    if (stopped || AudioInputWatch::isGone(m_device)) {
        m_source.reset();
        return false;
    }
    // An input that was slow to wake begins with silence. Else it would stay ahead of the others, with nothing in hand.
    if (!arrived.isEmpty() && !std::exchange(m_hasDelivered, true)) {
        const qint64 missed = unwrittenFrames - arrived.size() / 2;
        if (missed > m_source->format().framesForDuration((2 * sourceBuffer).count()))
            m_buffer.fill(0, 2 * missed);
    }
    m_buffer.append(arrived);
    // After a stall the server delivers what the take has already written as silence.
    const qint64 late = std::min(m_buffer.size() / 2 - unwrittenFrames, m_silentFrames);
    if (late > 0) {
        m_buffer.remove(0, 2 * late);
        m_silentFrames -= late;
    }
    return true;
}

void CaptureTrack::take(std::span<qint16> places, std::size_t stride)
{
    qsizetype used = 0;
    for (std::size_t at = 0; at < places.size(); at += stride) {
        if (used + 2 > m_buffer.size()) {
            ++m_silentFrames;
            continue;
        }
        places[at] = qFromUnaligned<qint16>(m_buffer.constData() + used);
        used += 2;
    }
    m_buffer.remove(0, used);
}

} // namespace kest::qtquick
