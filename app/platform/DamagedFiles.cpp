#include "platform/DamagedFiles.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QJsonArray>
#include <QJsonObject>

#include <algorithm>
#include <filesystem>
#include <mutex>

using namespace Qt::StringLiterals;

namespace kest::qtquick {

namespace {

constexpr qint64 largestCopy = 256 << 20;
const QString asideMark = u".damaged-"_s;

std::mutex mutex;
QList<DamagedFile> untold;
QHash<QString, QDateTime> noted;

QString remember(const QString &path, const QString &keptAs, const QString &notice)
{
    const std::lock_guard lock(mutex);
    untold.append({path, keptAs, notice.arg(QFileInfo(keptAs).fileName())});
    return keptAs;
}

QString freeNameBeside(const QString &path)
{
    const QString stem = path + asideMark + QDateTime::currentDateTime().toString(u"yyyyMMdd-HHmmss"_s);
    QString name = stem;
    for (int attempt = 1; QFileInfo::exists(name) || QFileInfo(name).isSymLink(); ++attempt)
        name = stem + u'-' + QString::number(attempt);
    return name;
}

/// A file that is never saved again would otherwise be copied at every start.
QString earlierCopy(const QFileInfo &file, const QByteArray &bytes)
{
    for (const QFileInfo &copy : file.dir().entryInfoList({file.fileName() + asideMark + u'*'}, QDir::Files)) {
        if (copy.size() == bytes.size() && readWholeFile(copy.filePath(), largestCopy).bytes == bytes)
            return copy.filePath();
    }
    return {};
}

} // namespace

QString setFileAside(const QString &path)
{
    const QString aside = freeNameBeside(path);
    // Not through QFile, which falls back on copying and would then wait on a pipe.
    std::error_code failure;
    std::filesystem::rename(QFileInfo(path).filesystemFilePath(), QFileInfo(aside).filesystemFilePath(), failure);
    if (!failure)
        return remember(path, aside, u"Could not be read and was kept as %1"_s);
    noteDamagedFile(path);
    return {};
}

QString keepUnderAnotherName(const QString &path)
{
    const QString aside = freeNameBeside(path);
    const std::filesystem::path file = QFileInfo(path).filesystemFilePath();
    std::error_code failure;
    if (std::filesystem::hard_link_count(file, failure) != 1) // It got one at an earlier start.
        return {};
    std::filesystem::create_hard_link(file, QFileInfo(aside).filesystemFilePath(), failure);
    return failure ? QString() : remember(path, aside, u"Could not be read and was kept as %1"_s);
}

QString copyFileAside(const QString &path)
{
    const FileContent file = readWholeFile(path, largestCopy);
    if (file.state == FileContent::Read) {
        if (const QString earlier = earlierCopy(QFileInfo(path), file.bytes); !earlier.isEmpty())
            return earlier;
        if (const QString copy = freeNameBeside(path); replaceWholeFile(copy, file.bytes, FileReaders::OwnerOnly))
            return remember(path, copy, u"Could be read only in part; a copy was kept as %1"_s);
    }
    noteDamagedFile(path);
    return {};
}

void noteDamagedFile(const QString &path, const QString &description)
{
    const QDateTime modified = QFileInfo(path).lastModified();
    const std::lock_guard lock(mutex);
    if (noted.contains(path) && noted.value(path) == modified)
        return;
    noted.insert(path, modified);
    const QString name = description.isEmpty() ? QFileInfo(path).fileName() : description;
    untold.append({path, path, u"Could not be read: %1"_s.arg(name)});
}

FileContent::State readOrSetAside(const QString &path, qint64 limit,
                                  const std::function<bool(const QByteArray &)> &understand)
{
    const FileContent file = readWholeFile(path, limit);
    if (file.state == FileContent::Missing || (file.state == FileContent::Read && understand(file.bytes)))
        return file.state;
    if (file.state == FileContent::Read || file.state == FileContent::TooLarge)
        return setFileAside(path).isEmpty() ? FileContent::Unreadable : FileContent::Missing;
    noteDamagedFile(path);
    return file.state;
}

bool hasTypesOf(const QJsonValue &found, const QJsonValue &model)
{
    if (found.isNull() || found.isUndefined() || model.isNull() || model.isUndefined())
        return true;
    if (found.type() != model.type())
        return false;
    const QJsonObject members = model.toObject();
    for (auto member = members.begin(); member != members.end(); ++member) {
        if (!hasTypesOf(found[member.key()], *member))
            return false;
    }
    const QJsonArray elements = found.toArray();
    const QJsonValue element = model[0];
    return std::all_of(elements.begin(), elements.end(),
                       [&element](const QJsonValue &value) { return hasTypesOf(value, element); });
}

QList<DamagedFile> takeDamagedFiles()
{
    const std::lock_guard lock(mutex);
    return std::exchange(untold, {});
}

} // namespace kest::qtquick
