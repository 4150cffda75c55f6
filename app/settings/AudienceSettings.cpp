#include "settings/AudienceSettings.h"

#include "appearance/ColorRules.h"
#include "audience/AudienceAds.h"
#include "audience/AudienceDisplay.h"
#include "base/Features.h"
#include "base/Literals.h"
#include "platform/LocalPaths.h"
#include "playback/LyricsDisplay.h"

#include "kest_core.h"

#include <QDir>
#include <QGuiApplication>
#include <QJsonDocument>

namespace kest::qtquick {

namespace {

QString at(const QString &name)
{
    return u"audience/"_s + name;
}

/// The stores check a colour against the same fallback, whatever was set before.
SettingRow color(QString &member, const QString &name, const QString &fallback)
{
    SettingRow row = setting(member, at(name), at(name),
                             [fallback](const QString &value) { return normalizeHexColor(value, fallback); });
    row.fromProfile = colorOrPresent(member);
    return row;
}

/// One element for each text card. A stored list that is too short, or an element of the wrong type, leaves the card as
/// it is.
template <typename List>
SettingRow perCard(List &member, const QString &name, const QStringList &places,
                   const std::function<typename List::value_type(int card, const QVariant &value)> &rule)
{
    SettingRow row{at(name)};
    row.load = [&member, key = row.key, rule](const QSettings &store) {
        const List stored = store.value(key).template value<List>();
        for (int card = 0; card < std::min(stored.size(), member.size()); ++card)
            member[card] = rule(card, stored[card]);
    };
    row.stored = [&member] { return QVariant(member); };
    row.apply = [&member, places, rule](const QJsonObject &document) {
        QJsonArray stored;
        for (const QString &place : places) {
            if (stored.isEmpty())
                stored = findInDocument(document, place).value().toArray();
        }
        constexpr bool isText = std::is_same_v<List, QStringList>;
        for (int card = 0; card < std::min(stored.size(), member.size()); ++card) {
            if (isText ? stored[card].isString() : stored[card].isDouble())
                member[card] = rule(card, stored[card].toVariant());
        }
    };
    row.put = [&member, places](QVariantMap &document) {
        for (const QString &place : places)
            putInDocument(document, place, member);
    };
    row.fromProfile = [&member, rule](const DocumentPlace &place) {
        List stored;
        if constexpr (std::is_same_v<List, QStringList>)
            stored = jsonStringList(place.parent, place.key);
        else
            stored = place.value().toArray().toVariantList();
        for (int card = 0; card < std::min(stored.size(), member.size()); ++card)
            member[card] = rule(card, stored[card]);
    };
    return row;
}

SettingRow cardColors(QStringList &member, const QString &name, const QString &fallback)
{
    SettingRow row = perCard(member, name, {at(name)}, [fallback](int, const QVariant &value) {
        return normalizeHexColor(value.toString(), fallback);
    });
    row.fromProfile = [&member](const DocumentPlace &place) {
        const QStringList colors = jsonStringList(place.parent, place.key);
        for (int card = 0; card < std::min(colors.size(), member.size()); ++card)
            member[card] = normalizeHexColor(colors[card], member[card]);
    };
    return row;
}

SettingRow backgroundImage(QString &member)
{
    const QString place = onThisPlatform(at("backgroundImagesByPlatform"));
    SettingRow row = setting(member, at("backgroundImagePath"), {});
    row.apply = [&member, place](const QJsonObject &document) {
        const QJsonValue stored = findInDocument(document, place).value();
        const QString path = stored.toString().trimmed();
        if (stored.isString() && (path.isEmpty() || isLocalAbsolutePath(path)))
            member = path.isEmpty() ? path : QDir::cleanPath(path);
    };
    row.put = [&member, place](QVariantMap &document) { putInDocument(document, place, member); };
    return row;
}

SettingRow adCards(QList<AdCard> &member)
{
    SettingRow row{at("scheduledAdsJson")};
    row.encode = jsonText;
    row.load = [&member, key = row.key](const QSettings &store) {
        const QJsonDocument cards = QJsonDocument::fromJson(store.value(key).toByteArray());
        if (cards.isArray())
            member = parseScheduledAdCards(cards.array().toVariantList());
    };
    row.stored = [&member] { return scheduledAdCardsVariantList(member); };
    row.apply = [&member](const QJsonObject &document) {
        const QJsonValue cards = findInDocument(document, at("scheduledAds")).value();
        if (cards.isArray())
            member = parseScheduledAdCards(cards.toArray().toVariantList());
    };
    row.put = [&member](QVariantMap &document) {
        putInDocument(document, at("scheduledAds"), scheduledAdCardsVariantList(member));
    };
    return row;
}

int existingScreen(int index)
{
    return index < 0 || index >= QGuiApplication::screens().size() ? 0 : index;
}

} // namespace

SettingsTable audienceSettings(Features &features)
{
    auto &room = features.audience->settings;
    auto &lyrics = features.lyrics->settings;
    auto &ads = features.ads->settings.schedule;
    const int cards = kest_audience_text_field_count();
    const auto both = [](auto &member, const QString &name, const auto &...rule) {
        return setting(member, at(name), at(name), rule...);
    };
    // clang-format off
    return {
        both(room.audienceMarqueeEnabled, "marqueeEnabled").inProfiles("audienceMarqueeEnabled"),
        setting(room.audienceMarqueeText, at("marqueeText"), ""),
        both(room.audienceMarqueeSpeed, "marqueeSpeed", kest_settings_clamp_marquee_speed).inProfiles("audienceMarqueeSpeed").checked(check::wholeNumber(23)),
        both(room.audienceMarqueeDirection, "marqueeDirection", coreTextRule(kest_settings_normalize_marquee_direction)).inProfiles("audienceMarqueeDirection").checked(check::normalizedText(1)),
        both(room.audienceMarqueeSingerCount, "marqueeSingerCount", kest_settings_clamp_marquee_singer_count).inProfiles("audienceMarqueeSingerCount").checked(check::wholeNumber(22)),
        both(room.audienceMarqueeAtTop, "marqueeAtTop").inProfiles("audienceMarqueeAtTop"),
        color(room.audienceMarqueeBackgroundColor, "marqueeBackgroundColor", "#000000").inProfiles("audienceMarqueeBackgroundColor").checked(check::color(6)),
        color(room.audienceMarqueeTextColor, "marqueeTextColor", "#FFFFFF").inProfiles("audienceMarqueeTextColor").checked(check::color(7)),
        perCard(room.audienceTextFields, "textFields", {at("textFields")}, [](int, const QVariant &text) { return normalizeMarqueeText(text.toString()); }).inProfiles("audienceTextFields").checked(check::textList(3, cards, kest_core_max_marquee_text_length())),
        perCard(room.audienceTextFieldFontSizes, "textFieldFontSizes", {at("textFontSizes"), at("fieldFontSizes")}, [](int card, const QVariant &size) { return clampAudienceTextFieldFontSize(card, size.toDouble()); }).inProfiles("audienceTextFieldFontSizes").checked(check::numberList(1, cards, clampAudienceTextFieldFontSize)),
        perCard(room.audienceTextFieldXPositions, "textFieldXPositions", {at("textXPositions")}, [](int card, const QVariant &x) { return clampAudienceTextFieldX(card, x.toDouble()); }).inProfiles("audienceTextFieldXPositions").checked(check::numberList(2, cards, clampAudienceTextFieldX)),
        perCard(room.audienceTextFieldYPositions, "textFieldYPositions", {at("textYPositions")}, [](int card, const QVariant &y) { return clampAudienceTextFieldY(card, y.toDouble()); }).inProfiles("audienceTextFieldYPositions").checked(check::numberList(3, cards, clampAudienceTextFieldY)),
        cardColors(room.audienceTextColors, "textColors", "#FFFFFF").inProfiles("audienceTextColors").checked(check::colorList(14)).checked(check::itemCount(4, cards)),
        cardColors(room.audienceTextBackgroundColors, "textBackgroundColors", "#000000").inProfiles("audienceTextBackgroundColors").checked(check::colorList(15)).checked(check::itemCount(5, cards)),
        cardColors(room.audienceTextBorderColors, "textBorderColors", "#FFFFFF").inProfiles("audienceTextBorderColors").checked(check::colorList(16)).checked(check::itemCount(6, cards)),
        both(room.audienceTextShadowStrength, "textShadowStrength", kest_settings_clamp_text_shadow_strength).inProfiles("audienceTextShadowStrength").checked(check::number(24)),
        color(room.audienceBackgroundColor, "backgroundColor", "#000000").inProfiles("audienceBackgroundColor").checked(check::color(5)),
        backgroundImage(room.audienceBackgroundImagePath),
        both(lyrics.lyricDisplayScale, "lyricDisplayScale", kest_settings_clamp_lyric_display_scale).inProfiles("lyricDisplayScale").checked(check::number(25)),
        color(lyrics.lyricDisplayColor, "lyricDisplayColor", "#FFFFFF").inProfiles("lyricDisplayColor").checked(check::color(8)),
        color(lyrics.operatorLyricsLightBackgroundColor, "operatorLyricsLightBackgroundColor", "#E6E6E6").inProfiles("operatorLyricsLightBackgroundColor").checked(check::color(9)),
        color(lyrics.operatorLyricsLightTextColor, "operatorLyricsLightTextColor", "#1A1A1A").inProfiles("operatorLyricsLightTextColor").checked(check::color(10)),
        color(lyrics.operatorLyricsDarkBackgroundColor, "operatorLyricsDarkBackgroundColor", "#1A1A1A").inProfiles("operatorLyricsDarkBackgroundColor").checked(check::color(11)),
        color(room.audienceProgressBarColor, "progressBarColor", "#FFFFFF").inProfiles("audienceProgressBarColor").checked(check::color(12)),
        both(room.audienceProgressBarThickness, "progressBarThickness", kest_settings_clamp_progress_bar_thickness).inProfiles("audienceProgressBarThickness").checked(check::wholeNumber(26)),
        both(room.audienceProgressBarPosition, "progressBarPosition", coreTextRule(kest_settings_normalize_progress_bar_position)).inProfiles("audienceProgressBarPosition").checked(check::normalizedText(2)),
        both(ads.intervalSeconds, "scheduledAdIntervalSeconds", clampScheduledAdIntervalSeconds),
        both(ads.durationSeconds, "scheduledAdDurationSeconds", clampScheduledAdDurationSeconds),
        adCards(ads.cards),
        setting(room.audienceScreenIndex, at("screenIndex"), "", existingScreen),
    };
    // clang-format on
}

} // namespace kest::qtquick
