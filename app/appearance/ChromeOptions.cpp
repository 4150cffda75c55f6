#include "appearance/ChromeOptions.h"

#include "appearance/ThemePresets.h"
#include "base/Literals.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

struct Option
{
    const char *title, *id;
};

QVariantList rows(std::initializer_list<Option> options)
{
    QVariantList result;
    for (const Option &option : options)
        result.append(
            QVariantMap{{u"id"_s, QString::fromLatin1(option.id)}, {u"title"_s, QString::fromLatin1(option.title)}});
    return result;
}

QStringList ids(std::initializer_list<const char *> names)
{
    QStringList result;
    for (const char *name : names)
        result.append(QString::fromLatin1(name));
    return result;
}

} // namespace

const QStringList &chromePresetIds()
{
    static const QStringList list = ids({"system", "fifties", "starTrek", "aqua", "eighties", "anime", "matrix",
                                         "cassette", "windowsXP", "midnight", "graphite"});
    return list;
}

const QStringList &chromeTextureIds()
{
    static const QStringList list =
        ids({"automatic", "none", "softGloss", "enamel", "pinstripe", "midnightMist", "graphiteDust", "micaNoise",
             "brushedMetal", "neonGrain", "celGloss", "phosphorLines", "cassetteGrooves", "distressed"});
    return list;
}

const QStringList &chromeTrimIds()
{
    static const QStringList list = ids({"automatic", "chrome", "cream", "gold", "turquoise", "cherry"});
    return list;
}

QVariantList chromePresetOptions()
{
    return rows({{"System", "system"},
                 {"Atomic", "fifties"},
                 {"Star Trek", "starTrek"},
                 {"Aqua", "aqua"},
                 {"Cassette", "eighties"},
                 {"Anime", "anime"},
                 {"Matrix", "matrix"},
                 {"Grunge", "cassette"}});
}

QVariantList chromeTextureOptions()
{
    return rows({{"None", "none"},
                 {"Auto", "automatic"},
                 {"Soft Gloss", "softGloss"},
                 {"Enamel", "enamel"},
                 {"Pinstripe", "pinstripe"},
                 {"Midnight Mist", "midnightMist"},
                 {"Graphite Dust", "graphiteDust"},
                 {"Mica", "micaNoise"},
                 {"Brushed", "brushedMetal"},
                 {"Neon Grain", "neonGrain"},
                 {"Cel Gloss", "celGloss"},
                 {"Phosphor", "phosphorLines"},
                 {"Cassette", "cassetteGrooves"},
                 {"Distressed", "distressed"}});
}

QVariantList chromeTrimOptions()
{
    return rows({{"Auto", "automatic"},
                 {"Chrome", "chrome"},
                 {"Cream", "cream"},
                 {"Gold", "gold"},
                 {"Turquoise", "turquoise"},
                 {"Cherry", "cherry"}});
}

QString acceptedChromeValue(const QString &value, const QStringList &ids, const QString &basePreset, const QString &key,
                            const QString &fallback)
{
    const QVariantMap chrome = themeDefinition(basePreset).value(u"chrome"_s).toMap();
    return ids.contains(value) || (!value.isEmpty() && chrome.value(key).toString() == value) ? value : fallback;
}

bool isThemeName(const QString &name)
{
    static const QRegularExpression pattern(u"^[A-Za-z][A-Za-z0-9]*\\z"_s);
    return pattern.match(name).hasMatch();
}

QVariantMap normalizeThemeComponentMetrics(const QJsonObject &object, double limit)
{
    QVariantMap result;
    for (auto group = object.begin(); group != object.end(); ++group) {
        const QJsonObject members = group->toObject();
        QVariantMap numbers;
        for (auto member = members.begin(); member != members.end(); ++member) {
            if (isThemeName(member.key()) && member->isDouble() && std::isfinite(member->toDouble()))
                numbers.insert(member.key(), std::clamp(member->toDouble(), 0.0, limit));
        }
        if (isThemeName(group.key()) && !numbers.isEmpty())
            result.insert(group.key(), numbers);
    }
    return result;
}

int clampControlFontSize(int value)
{
    return std::clamp(value, 10, 32);
}

int clampControlHeight(int value)
{
    return std::clamp(value, 24, 72);
}

double clampControlWidthScale(double value)
{
    return std::isfinite(value) ? std::clamp(value, 0.75, 2.0) : 1.2;
}

} // namespace kest::qtquick
