#include "settings/PortableDocument.h"

#include "base/Literals.h"
#include "kest_core.h"
#include "platform/DamagedFiles.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QJsonDocument>

namespace kest::qtquick {

namespace {

const qint64 maximumBytes = kest_core_limit_1mib();

QString versionOf(const QByteArray &bytes)
{
    return QString::fromLatin1(QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex());
}

QJsonObject overlaid(QJsonObject present, const QJsonObject &changes)
{
    for (auto change = changes.begin(); change != changes.end(); ++change)
        present[change.key()] = *change;
    return present;
}

/// The settings that would change the content, each in its section.
QJsonObject changesOf(const QJsonObject &content, const QJsonObject &settings)
{
    const QJsonObject merged = mergeSettingsObjects(content, settings);
    QJsonObject changes;
    for (auto section = settings.begin(); section != settings.end(); ++section) {
        if (merged[section.key()] == content[section.key()])
            continue;
        QJsonObject members = section->toObject();
        const QStringList names = members.keys();
        for (const QString &member : names) {
            if (merged[section.key()][member] == content[section.key()][member])
                members.remove(member);
        }
        changes[section.key()] = section->isObject() ? QJsonValue(members) : QJsonValue(*section);
    }
    return changes;
}

DocumentOutcome notSaved(const QString &reason)
{
    return {false, u"Portable settings not saved: %1"_s.arg(reason)};
}

} // namespace

PortableDocument readPortableDocument(const QString &path)
{
    const FileContent file = readWholeFile(path, maximumBytes);
    PortableDocument document;
    document.modifiedAt = file.modifiedAt;
    if (file.state == FileContent::Refused || file.state == FileContent::Unreadable)
        document.state = PortableDocument::Refused;
    else if (file.state == FileContent::TooLarge)
        document.state = PortableDocument::Damaged;
    if (file.state != FileContent::Read || file.bytes.isEmpty())
        return document;
    const QJsonDocument json = QJsonDocument::fromJson(file.bytes);
    document.state = json.isObject() ? PortableDocument::Usable : PortableDocument::Damaged;
    document.content = json.object();
    document.bytes = file.bytes;
    document.version = versionOf(file.bytes);
    return document;
}

QJsonObject mergeSettingsObjects(const QJsonObject &present, const QJsonObject &settings)
{
    QJsonObject merged = present;
    for (auto section = settings.begin(); section != settings.end(); ++section) {
        if (!section->isObject()) {
            merged[section.key()] = *section;
            continue;
        }
        const QJsonObject members = section->toObject();
        QJsonObject target = present[section.key()].toObject();
        for (auto member = members.begin(); member != members.end(); ++member) {
            QJsonValue value = *member;
            if (member.key().endsWith(u"ByPlatform"))
                value = overlaid(target[member.key()].toObject(), member->toObject());
            target[member.key()] = value;
        }
        merged[section.key()] = target;
    }
    return merged;
}

DocumentOutcome writePortableSettingsFile(const QString &path, const QJsonObject &settings, const KnownDocument &known)
{
    const PortableDocument present = readPortableDocument(path);
    if (present.state == PortableDocument::Refused)
        return notSaved(u"kest.json is a link or cannot be read"_s);
    const bool isEdited =
        present.state == PortableDocument::Usable && !known.content.isEmpty() && present.version != known.version;
    const QJsonObject content =
        mergeSettingsObjects(present.content, isEdited ? changesOf(known.content, settings) : settings);
    const QByteArray bytes = QJsonDocument(content).toJson();
    const KnownDocument written = isEdited ? known : KnownDocument{versionOf(bytes), content};
    if (bytes == present.bytes)
        return {true, {}, written, isEdited ? -1 : present.modifiedAt};
    if (bytes.size() > maximumBytes)
        return notSaved(u"they are larger than 1 MiB"_s);
    QString report;
    if (present.state == PortableDocument::Damaged) {
        const QString aside = setFileAside(path);
        if (aside.isEmpty())
            return notSaved(u"kest.json is damaged and cannot be renamed"_s);
        report = u"Damaged portable settings kept as %1"_s.arg(QFileInfo(aside).fileName());
    }
    if (!replaceWholeFile(path, bytes))
        return notSaved(u"kest.json cannot be written"_s);
    return {true, report, written, isEdited ? -1 : QFileInfo(path).lastModified().toMSecsSinceEpoch()};
}

} // namespace kest::qtquick
