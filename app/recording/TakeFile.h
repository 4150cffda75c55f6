#pragma once
#include <QFile>

#include <memory>
#include <span>

namespace kest::qtquick {

/// The sound of a take on its way to the disk. It is written in place and without a buffer, so that whatever ends the
/// program leaves a file that plays. A call that fails answers false, and `error` keeps the first reason.
class TakeFile
{
public:
    static std::unique_ptr<TakeFile> flac();
    static std::unique_ptr<TakeFile> wav();
    virtual ~TakeFile() = default;

    /// Replaces what lies at the path.
    [[nodiscard]] virtual bool open(const QString &path, int channels, int sampleRate) = 0;
    /// Whole frames, one sample of each channel after the other.
    [[nodiscard]] virtual bool write(std::span<const qint16> samples) = 0;
    /// Completes and closes the file. After a failure it ends with the last sound that was written whole.
    virtual void finish() = 0;

    /// Those that are in the file; an encoder holds a few more back until `finish`.
    qint64 framesStored() const { return m_framesStored; }
    const QString &error() const { return m_error; }

protected:
    bool create(const QString &path);
    /// Writes at the file's position; what could be written only in part is taken back.
    bool store(QByteArrayView bytes, qint64 frames);
    bool fail(const QString &why);

    QFile m_file;
    QString m_diskError; ///< What the system said when a write failed.

private:
    qint64 m_framesStored = 0;
    QString m_error;
};

} // namespace kest::qtquick
