#pragma once
#include <QAudioDevice>
#include <QAudioSource>

#include <memory>
#include <span>

namespace kest::qtquick {

/// What one input has delivered and the take has not written yet.
class CaptureTrack
{
public:
    /// Null when the input is gone, cannot deliver 16-bit mono at that rate, or does not start.
    static std::unique_ptr<CaptureTrack> open(const QAudioDevice &device, int sampleRate);

    QString deviceName() const { return m_device.description(); }
    /// Collects what has arrived; once the input is unplugged nothing more does. `unwrittenFrames` is how far the
    /// take lags behind the present. False at the one call that finds the input gone.
    [[nodiscard]] bool appendCapturedAudio(qint64 unwrittenFrames);
    /// Moves the oldest samples to every `stride`th place, as far as they last.
    void take(std::span<qint16> places, std::size_t stride);

private:
    QAudioDevice m_device;
    std::unique_ptr<QAudioSource> m_source;
    QIODevice *m_stream = nullptr;
    QByteArray m_buffer;
    bool m_hasDelivered = false;
    qint64 m_silentFrames = 0; ///< Written because nothing had arrived.
};

} // namespace kest::qtquick
