#pragma once
#include <QByteArray>
#include <QIODevice>

#include <atomic>
#include <memory>

namespace kest::qtquick {

/// A file that a player reads while it plays. A player that is stopped, moved or given another song waits for its own
/// reading thread, and the window with it. So here no read outlasts the GUI thread's patience, even when the drive has
/// stopped answering. Only regular files can be read.
class DriveFile : public QIODevice
{
    Q_OBJECT
public:
    /// Touches no drive; the first read does.
    explicit DriveFile(const QString &path, QObject *parent = nullptr);
    ~DriveFile() override;

    qint64 size() const override;
    /// Nobody needs the rest any more: no read waits or succeeds from here on. For the GUI thread.
    void abandon() { m_abandoned = true; }
    /// The same, and it is deleted once no player can be reading it.
    Q_INVOKABLE void retire();
    /// The drive or the file was gone when more of it was needed, or did not answer for too long.
    bool hasFailed() const { return m_failed; }

protected:
    qint64 readData(char *to, qint64 most) override;
    qint64 writeData(const char *, qint64) override { return -1; }

private:
    struct Opened;
    class GuiPulse;
    template <typename Work>
    auto ask(Work work) const;
    bool openFile() const;
    bool bringBlock(qint64 at);

    const QString m_path;
    const std::unique_ptr<GuiPulse> m_window;
    mutable std::shared_ptr<const Opened> m_file; ///< Null until the first read.
    QByteArray m_block;
    qint64 m_blockBegins = 0;
    mutable std::atomic_bool m_abandoned = false;
    mutable std::atomic_bool m_failed = false;
};

} // namespace kest::qtquick
