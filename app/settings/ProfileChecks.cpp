#include "settings/ProfileChecks.h"

#include "appearance/ChromeOptions.h"
#include "appearance/ColorRules.h"
#include "appearance/ThemePresets.h"
#include "base/Literals.h"
#include "hotkeys/HotkeyActions.h"

#include "kest_core.h"

#include <QJsonArray>

#include <cmath>
#include <limits>

namespace kest::qtquick::check {

namespace {

constexpr double tolerance = 0.0001;
constexpr int longestPath = 4096;
constexpr int maximumPlaylists = 100;

QString shown(double number)
{
    return QString::number(number, 'g', 12);
}

bool isProfileColorValue(const QJsonValue &value)
{
    return isHexColor(value.toString());
}

QString invalidColor(const CheckedSetting &setting, const QString &within = {})
{
    return u"Profile file has an invalid color: %1.%2%3"_s.arg(setting.label, setting.key, within);
}

QString notAnObject(const CheckedSetting &setting)
{
    return u"%1 must be an object"_s.arg(setting.key);
}

QString outsideRange(const QString &subject, double value)
{
    return u"%1 is outside the supported range (got %2)"_s.arg(subject, shown(value));
}

/// The message names the alternatives when there are any.
QString textOffence(const CheckedSetting &setting, bool isSupported, QStringList expected = {})
{
    if (!setting.value.isString())
        return u"%1 must be text"_s.arg(setting.key);
    if (isSupported)
        return {};
    if (expected.isEmpty())
        return u"%1 has an unsupported value '%2'"_s.arg(setting.key, setting.value.toString());
    expected.sort(Qt::CaseInsensitive);
    return u"%1 has an unsupported value '%2' (expected one of: %3)"_s.arg(setting.key, setting.value.toString(),
                                                                           expected.join(u", "));
}

QString changedByRule(const CheckedSetting &setting)
{
    const QString text = setting.value.toString();
    return textOffence(setting, setting.ruled(text).toString() == text);
}

QString wholeNumberOffence(const CheckedSetting &setting, const std::function<int(int)> &clamp)
{
    const double number = setting.value.toDouble();
    if (!setting.value.isDouble() || number != std::floor(number) || number < std::numeric_limits<int>::min() ||
        number > std::numeric_limits<int>::max())
        return u"%1 must be a whole number"_s.arg(setting.key);
    return clamp(int(number)) == int(number) ? QString() : outsideRange(setting.key, number);
}

QString notANumber(const QString &subject)
{
    return u"%1 must be a number"_s.arg(subject);
}

QString tooManyItems(const CheckedSetting &setting, int maximum)
{
    return setting.value.toArray().size() > maximum ? u"%1 has too many items"_s.arg(setting.key) : QString();
}

using ItemOffence = std::function<QString(const QString &subject, int index, const QJsonValue &item)>;

ProfileCheck list(ProfileCheck::Step step, int rank, int maximumItems, const ItemOffence &itemOffence)
{
    return {step, rank, [=](const CheckedSetting &setting) {
                if (!setting.value.isArray())
                    return u"%1 must be a list"_s.arg(setting.key);
                QString offence = tooManyItems(setting, maximumItems);
                const QJsonArray items = setting.value.toArray();
                for (int i = 0; i < items.size() && offence.isEmpty(); ++i)
                    offence = itemOffence(u"%1[%2]"_s.arg(setting.key).arg(i), i, items[i]);
                return offence;
            }};
}

QString textItemOffence(const QString &subject, const QJsonValue &item, int maximumLength)
{
    if (!item.isString())
        return u"%1 must be text"_s.arg(subject);
    return item.toString().size() > maximumLength ? u"%1 is too long"_s.arg(subject) : QString();
}

bool isFilled(const QString &text, qsizetype maximumLength)
{
    return !text.trimmed().isEmpty() && text.size() <= maximumLength;
}

QString overridesOffence(const CheckedSetting &setting, double maximum)
{
    if (!setting.value.isObject())
        return notAnObject(setting);
    const QJsonObject groups = setting.value.toObject();
    for (auto group = groups.begin(); group != groups.end(); ++group) {
        if (!isThemeName(group.key()) || !group->isObject())
            return u"%1 has an invalid group"_s.arg(setting.key);
        const QJsonObject members = group->toObject();
        for (auto member = members.begin(); member != members.end(); ++member) {
            const double number = member->toDouble(-1);
            if (!isThemeName(member.key()) || number < 0 || number > maximum)
                return u"%1.%2.%3 is invalid"_s.arg(setting.key, group.key(), member.key());
        }
    }
    return {};
}

QString hotkeysOffence(const CheckedSetting &setting)
{
    if (!setting.value.isObject())
        return notAnObject(setting);
    const ShortcutMap known = defaultHotkeySequences();
    const QJsonObject bindings = setting.value.toObject();
    for (auto binding = bindings.begin(); binding != bindings.end(); ++binding) {
        if (!known.contains(binding.key()))
            return u"hotkeys.%1 is unknown"_s.arg(binding.key());
        if (!binding->isString())
            return u"hotkeys.%1 must be text"_s.arg(binding.key());
        const std::optional<QString> sequence = normalizedSequence(binding->toString());
        if (!sequence)
            return u"hotkeys.%1 is invalid"_s.arg(binding.key());
        if (isReservedShortcut(binding.key(), *sequence))
            return u"hotkeys.%1 uses a reserved shortcut"_s.arg(binding.key());
    }
    return {};
}

QString playlistsOffence(const CheckedSetting &setting)
{
    if (!setting.value.isObject())
        return notAnObject(setting);
    const QJsonObject lists = setting.value.toObject();
    if (lists.size() > maximumPlaylists)
        return u"fillerPlaylists has too many playlists"_s;
    for (auto playlist = lists.begin(); playlist != lists.end(); ++playlist) {
        if (!isFilled(playlist.key(), kest_profile_limit_80()))
            return u"fillerPlaylists has an invalid playlist name"_s;
        if (!playlist->isArray())
            return u"fillerPlaylists.%1 must be a list"_s.arg(playlist.key());
        const QJsonArray tracks = playlist->toArray();
        if (tracks.size() > kest_core_limit_10000())
            return u"fillerPlaylists.%1 has too many tracks"_s.arg(playlist.key());
        for (qsizetype i = 0; i < tracks.size(); ++i) {
            if (!isFilled(tracks[i].toString(), longestPath))
                return u"fillerPlaylists.%1[%2] is invalid"_s.arg(playlist.key(), QString::number(i));
        }
    }
    return {};
}

} // namespace

ProfileCheck boolean()
{
    return {ProfileCheck::Booleans, 0, [](const CheckedSetting &setting) {
                return setting.value.isBool() ? QString() : u"%1 must be true or false"_s.arg(setting.key);
            }};
}

ProfileCheck color(int rank)
{
    return {ProfileCheck::Colors, rank, [](const CheckedSetting &setting) {
                return isProfileColorValue(setting.value) ? QString() : invalidColor(setting);
            }};
}

ProfileCheck colorMembers(int rank)
{
    return {ProfileCheck::Colors, rank, [](const CheckedSetting &setting) {
                const QJsonObject colors = setting.value.toObject();
                for (auto role = colors.begin(); role != colors.end(); ++role) {
                    if (!isProfileColorValue(*role))
                        return invalidColor(setting, u'.' + role.key());
                }
                return QString();
            }};
}

ProfileCheck colorList(int rank)
{
    return {ProfileCheck::Colors, rank, [](const CheckedSetting &setting) {
                if (!setting.value.isArray())
                    return u"Profile file has an invalid color list: %1.%2"_s.arg(setting.label, setting.key);
                const QJsonArray colors = setting.value.toArray();
                for (qsizetype i = 0; i < colors.size(); ++i) {
                    if (!isProfileColorValue(colors[i]))
                        return invalidColor(setting, u"[%1]"_s.arg(i));
                }
                return QString();
            }};
}

ProfileCheck choice(int rank, const QStringList &allowed)
{
    return {ProfileCheck::Choices, rank, [allowed](const CheckedSetting &setting) {
                return textOffence(setting, allowed.contains(setting.value.toString()), allowed);
            }};
}

ProfileCheck themeOverrides(int rank, double maximum)
{
    return {ProfileCheck::ThemeOverrides, rank,
            [maximum](const CheckedSetting &setting) { return overridesOffence(setting, maximum); }};
}

ProfileCheck themePreset(int rank)
{
    return {ProfileCheck::ThemeChoices, rank, changedByRule};
}

ProfileCheck chrome(int rank, const QStringList &ids, const QString &chromeKey)
{
    return {ProfileCheck::ThemeChoices, rank, [ids, chromeKey](const CheckedSetting &setting) {
                const QString id = setting.value.toString(), base = setting.document[u"themeBasePreset"].toString();
                return textOffence(setting, acceptedChromeValue(id, ids, base, chromeKey, ids.first()) == id, ids);
            }};
}

ProfileCheck skinRoles(int rank)
{
    return {ProfileCheck::ThemeChoices, rank, [](const CheckedSetting &setting) {
                if (!setting.value.isObject())
                    return notAnObject(setting);
                const QVariantMap known = defaultSkinPalette(u"default"_s);
                const QStringList roles = setting.value.toObject().keys();
                for (const QString &role : roles) {
                    if (!known.contains(role))
                        return u"%1.%2 is unknown"_s.arg(setting.key, role);
                }
                return QString();
            }};
}

ProfileCheck wholeNumber(int rank)
{
    return {ProfileCheck::Numbers, rank, [](const CheckedSetting &setting) {
                return wholeNumberOffence(setting, [&setting](int value) { return setting.ruled(value).toInt(); });
            }};
}

ProfileCheck wholeNumber(int rank, int lowest, int highest)
{
    return {ProfileCheck::Numbers, rank, [=](const CheckedSetting &setting) {
                return wholeNumberOffence(setting, [=](int value) { return std::clamp(value, lowest, highest); });
            }};
}

ProfileCheck number(int rank)
{
    return {ProfileCheck::Numbers, rank, [](const CheckedSetting &setting) {
                if (!setting.value.isDouble())
                    return notANumber(setting.key);
                const double value = setting.value.toDouble();
                const bool stays = std::abs(value - setting.ruled(value).toDouble()) < tolerance;
                return stays ? QString() : outsideRange(setting.key, value);
            }};
}

ProfileCheck number(int rank, double lowest, double highest)
{
    return {ProfileCheck::Numbers, rank, [=](const CheckedSetting &setting) {
                if (!setting.value.isDouble())
                    return notANumber(setting.key);
                const double value = setting.value.toDouble();
                if (value >= lowest && value <= highest)
                    return QString();
                return u"%1 is outside %2-%3 (got %4)"_s.arg(setting.key, shown(lowest), shown(highest), shown(value));
            }};
}

ProfileCheck normalizedText(int rank)
{
    return {ProfileCheck::Texts, rank, changedByRule};
}

ProfileCheck playlistName(int rank)
{
    return {ProfileCheck::Texts, rank, [](const CheckedSetting &setting) {
                if (setting.value.isString() && !isFilled(setting.value.toString(), kest_profile_limit_80()))
                    return u"fillerPlaylistName is invalid"_s;
                return textOffence(setting, true);
            }};
}

ProfileCheck hotkeys()
{
    return {ProfileCheck::Hotkeys, 0, hotkeysOffence};
}

ProfileCheck pathList(int rank, int maximumItems)
{
    return list(ProfileCheck::TextLists, rank, maximumItems, [](const QString &subject, int, const QJsonValue &item) {
        if (item.isString() && item.toString().trimmed().isEmpty())
            return u"%1 cannot be empty"_s.arg(subject);
        return textItemOffence(subject, item, longestPath);
    });
}

ProfileCheck textList(int rank, int maximumItems, int maximumLength)
{
    return list(ProfileCheck::TextLists, rank, maximumItems,
                [maximumLength](const QString &subject, int, const QJsonValue &item) {
                    return textItemOffence(subject, item, maximumLength);
                });
}

ProfileCheck numberList(int rank, int maximumItems, const std::function<double(int, double)> &clamp)
{
    return list(ProfileCheck::NumberLists, rank, maximumItems,
                [clamp](const QString &subject, int index, const QJsonValue &item) {
                    if (!item.isDouble())
                        return notANumber(subject);
                    const double value = item.toDouble();
                    return std::abs(value - clamp(index, value)) < tolerance ? QString() : outsideRange(subject, value);
                });
}

ProfileCheck itemCount(int rank, int maximumItems)
{
    return {ProfileCheck::NumberLists, rank,
            [maximumItems](const CheckedSetting &setting) { return tooManyItems(setting, maximumItems); }};
}

ProfileCheck playlists()
{
    return {ProfileCheck::Playlists, 0, playlistsOffence};
}

} // namespace kest::qtquick::check
