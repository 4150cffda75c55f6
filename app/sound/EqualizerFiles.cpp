#include "sound/EqualizerFiles.h"

#include "kest_core.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QStandardPaths>

namespace kest::qtquick {

namespace {

constexpr int bands = 15;
constexpr qint64 maximumFile = 64 << 10;

} // namespace

QString equalizerDirectory()
{
    const QString isolated = isolatedDataRoot();
    return QDir(isolated.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) : isolated)
        .filePath(QStringLiteral("equalizer"));
}

QString singerDefaultEqualizerPath()
{
    return equalizerDirectory() + QStringLiteral("/singers/default.json");
}

QString singerEqualizerPath(int singerId, const QString &singerName)
{
    static const QRegularExpression unsafe(QStringLiteral("[^A-Za-z0-9._-]+"));
    const QString name = singerName.trimmed().left(48).replace(unsafe, QStringLiteral("_"));
    return QStringLiteral("%1/singers/%2-%3.json")
        .arg(equalizerDirectory(), QString::number(singerId), name.isEmpty() ? QStringLiteral("singer") : name);
}

QString fillerEqualizerPresetPath(const QString &trackPath)
{
    const QByteArray digest = QCryptographicHash::hash(trackPath.toUtf8(), QCryptographicHash::Sha256).toHex();
    return QStringLiteral("%1/fillertunes/%2.json").arg(equalizerDirectory(), QString::fromLatin1(digest.first(20)));
}

std::optional<QVariantList> loadEqualizerGainsFile(const QString &path)
{
    const QJsonArray gains =
        QJsonDocument::fromJson(readWholeFile(path, maximumFile).bytes).object()[u"gains"].toArray();
    if (gains.size() < bands)
        return std::nullopt;
    QVariantList result;
    for (int band = 0; band < bands; ++band)
        result.append(kest_settings_clamp_equalizer_gain(gains[band].toDouble()));
    return result;
}

bool saveEqualizerPresetFile(const QString &path, const QVariantList &gains, const QString &kind)
{
    QJsonArray array;
    for (int band = 0; band < bands; ++band)
        array.append(kest_settings_clamp_equalizer_gain(gains.value(band).toDouble()));
    const QJsonObject document{
        {QStringLiteral("version"), 1}, {QStringLiteral("kind"), kind}, {QStringLiteral("gains"), array}};
    return replaceWholeFile(path, QJsonDocument(document).toJson());
}

} // namespace kest::qtquick
