#include "playback/DriveFile.h"

#include "platform/DriveAccess.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTimer>

#include <algorithm>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace kest::qtquick {

namespace {

constexpr qint64 blockSize = 256 << 10;

} // namespace

/// Whether the GUI thread still turns while a read waits. When it does not, it may be waiting for that very read.
class DriveFile::GuiPulse
{
public:
    bool hasStopped()
    {
        constexpr qint64 patience = 400, patienceAtFirst = 3000; // the window may just be being built
        if (!QCoreApplication::instance())
            return true;
        if (m_answered && !*m_answered)
            return m_hasStopped = m_asked.elapsed() > (m_hasBeaten ? patience : patienceAtFirst);
        m_hasBeaten = m_answered != nullptr;
        m_answered = std::make_shared<std::atomic_bool>(false);
        m_asked.start();
        QMetaObject::invokeMethod(
            QCoreApplication::instance(), [answered = m_answered] { *answered = true; }, Qt::QueuedConnection);
        return false;
    }
    /// Every read has new patience, unless the window stands still since the last one.
    void beginRead()
    {
        if (!m_hasStopped || *m_answered)
            *this = {};
    }

private:
    std::shared_ptr<std::atomic_bool> m_answered;
    QElapsedTimer m_asked;
    bool m_hasBeaten = false;
    bool m_hasStopped = false;
};

struct DriveFile::Opened
{
    explicit Opened(const QByteArray &path)
        : file(::open(path.constData(), O_RDONLY | O_NONBLOCK | O_CLOEXEC)) // a pipe would wait for its writer
    {
        struct stat status{};
        if (file >= 0 && fstat(file, &status) == 0 && S_ISREG(status.st_mode))
            size = status.st_size;
    }
    Opened(const Opened &) = delete;
    Opened &operator=(const Opened &) = delete;
    ~Opened()
    {
        if (file >= 0)
            ::close(file);
    }

    const int file;
    qint64 size = -1;
};

DriveFile::DriveFile(const QString &path, QObject *parent)
    : QIODevice(parent)
    , m_path(path)
    , m_window(std::make_unique<GuiPulse>())
{
    open(ReadOnly | Unbuffered);
}

DriveFile::~DriveFile() = default;

void DriveFile::retire()
{
    abandon();
    QTimer::singleShot(std::chrono::seconds(3), this, &QObject::deleteLater);
}

/// A drive that has kept the player waiting for too long is not asked again.
template <typename Work>
auto DriveFile::ask(Work work) const
{
    m_window->beginRead();
    const QDeadlineTimer answerBy(drivePatience);
    return askDrive(std::move(work), [&] {
        if (answerBy.hasExpired())
            m_abandoned = true;
        return m_abandoned || m_window->hasStopped();
    });
}

bool DriveFile::openFile() const
{
    if (!m_file && !m_abandoned) {
        m_file =
            ask([path = QFile::encodeName(m_path)] { return std::make_shared<const Opened>(path); }).value_or(nullptr);
        m_failed = !m_file || m_file->size < 0;
    }
    return m_file && m_file->size >= 0;
}

qint64 DriveFile::size() const
{
    return openFile() ? m_file->size : 0;
}

qint64 DriveFile::readData(char *to, qint64 most)
{
    if (!openFile())
        return -1;
    most = std::min(most, m_file->size - pos());
    qint64 done = 0;
    while (done < most && bringBlock(pos() + done)) {
        const qint64 from = pos() + done - m_blockBegins, length = std::min(most - done, m_block.size() - from);
        std::memcpy(to + done, m_block.constData() + from, size_t(length));
        done += length;
    }
    return done > 0 || most <= 0 ? done : -1;
}

bool DriveFile::bringBlock(qint64 at)
{
    if (m_abandoned)
        return false;
    if (at >= m_blockBegins && at < m_blockBegins + m_block.size())
        return true;
    const qint64 begin = at - at % blockSize, length = std::min(blockSize, m_file->size - begin);
    m_block = ask([file = m_file, begin, length] {
                  QByteArray block(length, Qt::Uninitialized);
                  const ssize_t read = pread(file->file, block.data(), size_t(length), begin);
                  block.truncate(std::max<ssize_t>(read, 0));
                  return block;
              }).value_or(QByteArray());
    m_blockBegins = begin;
    m_failed = at >= begin + m_block.size();
    return !m_failed;
}

} // namespace kest::qtquick
