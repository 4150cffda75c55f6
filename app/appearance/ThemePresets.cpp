#include "appearance/ThemePresets.h"

#include "base/Literals.h"
#include "platform/DamagedFiles.h"

#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QHash>
#include <QJsonDocument>
#include <QRegularExpression>
#include <QStandardPaths>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumPresetFile = 1 << 20;

const QStringList builtInOrder{
    u"default"_s,   u"winamp"_s,   u"fifties"_s,        u"cassette"_s,  u"knightRider"_s, u"knightRiderSteel"_s,
    u"miamiVice"_s, u"simpsons"_s, u"strangerThings"_s, u"lcars"_s,     u"starTrek"_s,    u"matrix"_s,
    u"windowsXP"_s, u"windows7"_s, u"windows10"_s,      u"windows11"_s, u"macAqua"_s,     u"midnight"_s,
    u"stage"_s,     u"graphite"_s, u"ocean"_s,          u"sunset"_s,    u"monochrome"_s};

void takePreset(QJsonObject &collection, const QJsonObject &preset, const QString &name)
{
    static const QRegularExpression pattern(u"^[A-Za-z][A-Za-z0-9_-]{0,63}$"_s);
    const QString id = preset[u"id"].toString(name).trimmed();
    if (pattern.match(id).hasMatch() && preset[u"skin"].isObject())
        collection[id] = preset;
}

void takePresetFile(QJsonObject &collection, const QFileInfo &info)
{
    QFile file(info.filePath());
    if (info.size() > maximumPresetFile || !file.open(QIODevice::ReadOnly))
        return;
    const QJsonDocument document = QJsonDocument::fromJson(file.readAll());
    if (!document.isObject())
        noteDamagedFile(info.filePath());
    const QJsonObject content = document.object();
    if (content[u"schema"] == u"kest.theme.preset"_s) {
        takePreset(collection, content, info.baseName());
        return;
    }
    for (auto member = content.begin(); member != content.end(); ++member) {
        if (member->isObject())
            takePreset(collection, member->toObject(), member.key());
    }
}

QJsonObject loadThemePresets()
{
    QFile bundled(u":/themes/presets.json"_s);
    if (!bundled.open(QIODevice::ReadOnly))
        qFatal("Cannot open bundled Theme presets");
    QJsonObject collection = QJsonDocument::fromJson(bundled.readAll()).object();
    if (!collection.contains(u"default"))
        qFatal("Invalid bundled Theme presets");
    QStringList folders{QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation),
                        QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)};
    folders.removeDuplicates();
    folders.removeAll(QString());
    for (const QString &folder : std::as_const(folders)) {
        QDirIterator files(folder + u"/themes"_s, {u"*.json"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext())
            takePresetFile(collection, files.nextFileInfo());
    }
    return collection;
}

QStringList orderedPresetIds()
{
    const QJsonObject &collection = themePresetCollection();
    QStringList ids;
    for (const QString &id : builtInOrder) {
        if (collection.contains(id))
            ids.append(id);
    }
    QStringList others = collection.keys();
    others.sort(Qt::CaseInsensitive);
    for (const QString &id : std::as_const(others)) {
        if (id != u"custom" && !ids.contains(id))
            ids.append(id);
    }
    ids.append(u"custom"_s);
    return ids;
}

} // namespace

const QJsonObject &themePresetCollection()
{
    static const QJsonObject collection = loadThemePresets();
    return collection;
}

const QStringList &themePresetIds()
{
    static const QStringList ids = orderedPresetIds();
    return ids;
}

const QVariantMap &themeDefinition(const QString &preset)
{
    static const QHash<QString, QVariantMap> definitions = [] {
        QHash<QString, QVariantMap> result;
        const QJsonObject &collection = themePresetCollection();
        for (auto entry = collection.begin(); entry != collection.end(); ++entry)
            result.insert(entry.key(), entry->toObject().toVariantMap());
        return result;
    }();
    const auto found = definitions.constFind(preset);
    return found != definitions.cend() ? *found : *definitions.constFind(u"default"_s);
}

QVariantMap defaultSkinPalette(const QString &preset)
{
    const QVariantMap skin = themeDefinition(preset).value(u"skin"_s).toMap();
    QVariantMap palette;
    for (const QString &role : paletteRoles())
        palette.insert(role, skin.value(role).toString());
    return palette;
}

const QStringList &paletteRoles()
{
    static const QStringList roles{u"canvas"_s,        u"surface"_s,     u"raised"_s,        u"selectionSurface"_s,
                                   u"border"_s,        u"textPrimary"_s, u"textSecondary"_s, u"accent"_s,
                                   u"success"_s,       u"warning"_s,     u"danger"_s,        u"geometryPin"_s,
                                   u"geometryCurve"_s, u"geometryFill"_s};
    return roles;
}

} // namespace kest::qtquick
