#pragma once
#include <QCryptographicHash>
#include <QSaveFile>

namespace kest::qtquick {

/// A download on its way to the disk. Its path shows it only once it is proved and kept; until then an earlier file
/// stays there, and destroying this leaves nothing behind.
class UpdateDownloadFile
{
public:
    explicit UpdateDownloadFile(const QString &path) : m_file(path) {}

    QString path() const { return m_file.fileName(); }

    [[nodiscard]] bool open();
    [[nodiscard]] bool append(const QByteArray &piece, QString &error);
    /// Waits until the disk has it all, which can take seconds: not for the GUI thread. The answer is empty when the
    /// file stands under its name, else the reason in words for the operator.
    [[nodiscard]] QString keepIfItIs(qint64 sizeBytes, const QString &sha256);

private:
    QSaveFile m_file;
    QCryptographicHash m_hash{QCryptographicHash::Sha256};
    qint64 m_receivedBytes = 0;
};

} // namespace kest::qtquick
