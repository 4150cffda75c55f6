#include "sound/EqualizerFiles.h"

#include "base/Literals.h"
#include "kest_core.h"
#include "platform/DamagedFiles.h"
#include "platform/DataLocations.h"

#include <QCryptographicHash>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

namespace kest::qtquick {

namespace {

constexpr int bands = 15;
constexpr qint64 maximumFile = 64 << 10;

QString fileNameOf(const QString &singerName)
{
    static const QRegularExpression unsafe(u"[^A-Za-z0-9._-]+"_s);
    return singerName.trimmed().left(48).replace(unsafe, u"_"_s);
}

} // namespace

QString singerDefaultEqualizerPath()
{
    return equalizerDirectory() + u"/singers/default.json"_s;
}

QString singerEqualizerPath(int singerId, const QString &singerName)
{
    const QString name = fileNameOf(singerName);
    return u"%1/singers/%2-%3.json"_s.arg(equalizerDirectory(), QString::number(singerId),
                                          name.isEmpty() ? u"singer"_s : name);
}

QString newestSingerEqualizerPath(const QString &singerName)
{
    // Of a name in another script only marks are left, and they are the same for everybody.
    const QString name = fileNameOf(singerName);
    if (std::ranges::none_of(name, [](QChar c) { return c.isLetterOrNumber(); }))
        return {};
    const QDir folder(equalizerDirectory() + u"/singers"_s);
    for (const QFileInfo &file : folder.entryInfoList({u"*-%1.json"_s.arg(name)}, QDir::Files, QDir::Time)) {
        if (file.completeBaseName().section(u'-', 1).compare(name, Qt::CaseInsensitive) == 0)
            return file.filePath();
    }
    return {};
}

QString fillerEqualizerPresetPath(const QString &trackPath)
{
    const QByteArray digest = QCryptographicHash::hash(trackPath.toUtf8(), QCryptographicHash::Sha256).toHex();
    return u"%1/fillertunes/%2.json"_s.arg(equalizerDirectory(), QString::fromLatin1(digest.first(20)));
}

std::optional<QVariantList> loadEqualizerGainsFile(const QString &path)
{
    QJsonArray gains;
    const auto understand = [&gains](const QByteArray &bytes) {
        gains = QJsonDocument::fromJson(bytes).object().value(u"gains").toArray();
        return gains.size() >= bands;
    };
    if (readOrSetAside(path, maximumFile, understand) != FileContent::Read)
        return std::nullopt;
    QVariantList result;
    for (int band = 0; band < bands; ++band)
        result.append(kest_settings_clamp_equalizer_gain(gains[band].toDouble()));
    return result;
}

bool saveEqualizerPresetFile(const QString &path, const QVariantList &gains, const QString &kind)
{
    loadEqualizerGainsFile(path); // sets a damaged one aside
    QJsonArray array;
    for (int band = 0; band < bands; ++band)
        array.append(kest_settings_clamp_equalizer_gain(gains.value(band).toDouble()));
    const QJsonObject document{{u"version"_s, 1}, {u"kind"_s, kind}, {u"gains"_s, array}};
    return replaceWholeFile(path, QJsonDocument(document).toJson());
}

} // namespace kest::qtquick
