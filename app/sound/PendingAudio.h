#pragma once
#include <QByteArray>

#include <span>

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
    void written(qint64 bytes)
    {
        m_read += bytes;
        compact();
    }
    void clear()
    {
        m_bytes.clear();
        m_read = 0;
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
};

} // namespace kest::qtquick
