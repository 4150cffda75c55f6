#include "appearance/ThemePresets.h"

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
    QStringLiteral("default"),   QStringLiteral("winamp"),      QStringLiteral("fifties"),
    QStringLiteral("cassette"),  QStringLiteral("knightRider"), QStringLiteral("knightRiderSteel"),
    QStringLiteral("miamiVice"), QStringLiteral("simpsons"),    QStringLiteral("strangerThings"),
    QStringLiteral("lcars"),     QStringLiteral("starTrek"),    QStringLiteral("matrix"),
    QStringLiteral("windowsXP"), QStringLiteral("windows7"),    QStringLiteral("windows10"),
    QStringLiteral("windows11"), QStringLiteral("macAqua"),     QStringLiteral("midnight"),
    QStringLiteral("stage"),     QStringLiteral("graphite"),    QStringLiteral("ocean"),
    QStringLiteral("sunset"),    QStringLiteral("monochrome")};

void takePreset(QJsonObject &collection, const QJsonObject &preset, const QString &name)
{
    static const QRegularExpression pattern(QStringLiteral("^[A-Za-z][A-Za-z0-9_-]{0,63}$"));
    const QString id = preset[u"id"].toString(name).trimmed();
    if (pattern.match(id).hasMatch() && preset[u"skin"].isObject())
        collection[id] = preset;
}

void takePresetFile(QJsonObject &collection, const QFileInfo &info)
{
    QFile file(info.filePath());
    if (info.size() > maximumPresetFile || !file.open(QIODevice::ReadOnly))
        return;
    const QJsonObject content = QJsonDocument::fromJson(file.readAll()).object();
    if (content[u"schema"] == QStringLiteral("kest.theme.preset")) {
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
    QFile bundled(QStringLiteral(":/themes/presets.json"));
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
        QDirIterator files(folder + QStringLiteral("/themes"), {QStringLiteral("*.json")}, QDir::Files,
                           QDirIterator::Subdirectories);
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
    ids.append(QStringLiteral("custom"));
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
    return found != definitions.cend() ? *found : *definitions.constFind(QStringLiteral("default"));
}

QVariantMap defaultSkinPalette(const QString &preset)
{
    const QVariantMap skin = themeDefinition(preset).value(QStringLiteral("skin")).toMap();
    QVariantMap palette;
    for (const QString &role : paletteRoles())
        palette.insert(role, skin.value(role).toString());
    return palette;
}

const QStringList &paletteRoles()
{
    static const QStringList roles{
        QStringLiteral("canvas"),           QStringLiteral("surface"),     QStringLiteral("raised"),
        QStringLiteral("selectionSurface"), QStringLiteral("border"),      QStringLiteral("textPrimary"),
        QStringLiteral("textSecondary"),    QStringLiteral("accent"),      QStringLiteral("success"),
        QStringLiteral("warning"),          QStringLiteral("danger"),      QStringLiteral("geometryPin"),
        QStringLiteral("geometryCurve"),    QStringLiteral("geometryFill")};
    return roles;
}

} // namespace kest::qtquick
