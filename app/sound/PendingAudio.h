#pragma once
#include <QByteArray>

#include <algorithm>
#include <span>
#include <utility>

namespace kest::qtquick {

/// Processed sound that the device has not taken yet. Most writes move no memory.
class PendingAudio
{
public:
    void append(std::span<const float> samples)
    {
        compact();
        m_bytes.append(reinterpret_cast<const char *>(samples.data()), qsizetype(samples.size_bytes()));
    }
    /// What of the first bytes was not asked for before: it still needs its volume.
    std::span<float> takeUnfinished(qint64 bytes)
    {
        const qint64 finished = std::exchange(m_finished, std::max(m_finished, bytes));
        return {reinterpret_cast<float *>(m_bytes.data() + m_read + finished),
                std::size_t(m_finished - finished) / sizeof(float)};
    }
    void written(qint64 bytes)
    {
        m_read += bytes;
        m_finished -= bytes;
        compact();
    }
    void clear()
    {
        m_bytes.clear();
        m_read = m_finished = 0;
    }

    const char *data() const { return m_bytes.constData() + m_read; }
    qint64 size() const { return m_bytes.size() - m_read; }

private:
    void compact()
    {
        constexpr qint64 worthMoving = 65536;
        if (size() == 0)
            m_bytes.resize(0);
        else if (m_read >= worthMoving || m_read * 2 >= m_bytes.size())
            m_bytes.remove(0, m_read);
        else
            return;
        m_read = 0;
    }

    QByteArray m_bytes;
    qint64 m_read = 0;
    qint64 m_finished = 0;
};

} // namespace kest::qtquick
