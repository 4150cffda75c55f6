#include "shell/SettingsFileRepair.h"

#include "base/Literals.h"
#include "platform/DamagedFiles.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QRegularExpression>
#include <QStandardPaths>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumBytes = 256 << 20; // profiles carry their venues' histories

/// Up to the first line that is no comment, section or value, or that was cut off: what follows it may belong to a
/// section whose name was lost.
QByteArray soundBeginning(const QByteArray &text)
{
    static const QRegularExpression line(uR"(\A\s*(?:\z|[;#]|\[[^\]]*\]\s*\z|[^=\[]+=))"_s);
    qsizetype length = 0;
    for (qsizetype end; (end = text.indexOf('\n', length)) >= 0; length = end + 1) {
        const QByteArrayView bytes = QByteArrayView(text).sliced(length, end - length);
        if (bytes.contains('\0') || !bytes.isValidUtf8() || !line.match(QString::fromUtf8(bytes.left(1024))).hasMatch())
            break;
    }
    return text.left(length);
}

} // namespace

QString nativeSettingsFile()
{
#ifdef Q_OS_LINUX
    return u"%1/%2/%3.conf"_s.arg(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation),
                                  QCoreApplication::organizationName(), QCoreApplication::applicationName());
#else
    return {};
#endif
}

void repairSettingsFile(const QString &path)
{
    // People link their settings files. Of what a link leads to, which may be anything, this only reads: where that
    // will not do, the link itself gives way.
    const QFileInfo named(path);
    const FileContent file = readWholeFile(named.canonicalFilePath(), maximumBytes);
    if (file.state == FileContent::Missing)
        return;
    if (file.state == FileContent::Unreadable && !named.isSymLink()) { // The next save would replace it.
        if (keepUnderAnotherName(path).isEmpty())
            noteDamagedFile(path);
        return;
    }
    QByteArray sound = soundBeginning(file.bytes);
    if ((file.state == FileContent::Read && sound.size() == file.bytes.size()) || setFileAside(path).isEmpty())
        return;
    // Without this mark the portable document counts as edited, and brings back what the file has lost.
    sound.replace("\nagreedVersion=", "\n;agreedVersion=");
    replaceWholeFile(path, sound);
}

} // namespace kest::qtquick
