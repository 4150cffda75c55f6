#pragma once
#include <QByteArray>

#include <atomic>
#include <memory>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

class QIODevice;

namespace kest::qtquick {

template <auto Free>
struct FreedBy
{
    template <typename T>
    void operator()(T *object) const
    {
        Free(&object);
    }
};
using PacketPointer = std::unique_ptr<AVPacket, FreedBy<av_packet_free>>;
using FramePointer = std::unique_ptr<AVFrame, FreedBy<av_frame_free>>;
using CodecPointer = std::unique_ptr<AVCodecContext, FreedBy<avcodec_free_context>>;
using ResamplerPointer = std::unique_ptr<SwrContext, FreedBy<swr_free>>;

/// The packets of a media file's sound, each with its true time in the song. For one thread at a time.
class SoundPackets
{
public:
    /// Once `abandoned` is true, no more packets come.
    SoundPackets(QIODevice &file, const QByteArray &name, const std::atomic_bool &abandoned);
    ~SoundPackets();
    SoundPackets(const SoundPackets &) = delete;
    SoundPackets &operator=(const SoundPackets &) = delete;

    /// False when the file holds no sound.
    bool open();
    /// How long the sound lasts. Goes back to the beginning.
    double countSeconds();
    /// Null when the sound cannot be decoded, or its file not be opened again.
    CodecPointer makeDecoder() const;

    /// Null at the end. Its times are in microseconds.
    const AVPacket *next();
    /// That was no end: the file could not be read. After moveTo it may be.
    bool hasFailed() const;
    /// The next packet is the one that plays then, or soon after.
    void moveTo(double seconds);

private:
    struct Container;
    bool read();

    QIODevice &m_file;
    const QByteArray m_name;
    const std::atomic_bool &m_abandoned;
    const bool m_isInMemory;
    std::unique_ptr<Container> m_container;
    PacketPointer m_packet{av_packet_alloc()};
    bool m_isHeld = false; ///< The packet was read to see its time, and comes next.
    double m_origin = 0;   ///< What the container's clock says at the beginning of the song.
    double m_ends = 0;     ///< Where the last packet ends.
    bool m_mayLeap = true; ///< A long pause is taken for a leap of the clock.
    bool m_isTimeKnown = true;
};

} // namespace kest::qtquick
