#include "updates/UpdateDownloadFile.h"

#include "platform/SafeFiles.h"

#include "base/Literals.h"

#include <QFileInfo>

namespace kest::qtquick {

bool UpdateDownloadFile::open()
{
    // Left to itself, the save file follows a link and takes over the old file's right to be run.
    return !QFileInfo(path()).isSymLink() && m_file.open(QIODevice::WriteOnly) &&
           m_file.setPermissions(QFileDevice::ReadOwner | QFileDevice::WriteOwner);
}

bool UpdateDownloadFile::append(const QByteArray &piece, QString &error)
{
    if (!writeAll(m_file, piece)) {
        error = m_file.errorString();
        return false;
    }
    m_hash.addData(piece);
    m_receivedBytes += piece.size();
    return true;
}

QString UpdateDownloadFile::keepIfItIs(qint64 sizeBytes, const QString &sha256)
{
    QString refusal;
    if (!m_file.flush())
        refusal = u"Could not finish the update download"_s;
    else if (m_receivedBytes != sizeBytes || QLatin1StringView(m_hash.result().toHex()) != sha256)
        refusal = u"Update download failed verification"_s;
    if (!refusal.isEmpty())
        m_file.cancelWriting(); // The commit then only clears away.
    const bool kept = m_file.commit();
    return kept || !refusal.isEmpty() ? refusal : u"Could not save the verified update"_s;
}

} // namespace kest::qtquick
