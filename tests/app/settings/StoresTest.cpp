// What the two stores hold, and what becomes of it when the program reads it.
#include "FreePort.h"
#include "SettingsFixture.h"

#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "rotation/SingerRotation.h"
#include "settings/Settings.h"
#include "sound/Equalizer.h"
#include "updates/KestUpdateController.h"

#include <QJsonArray>
#include <QMetaProperty>
#include <QSet>

#include <algorithm>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// What the DJ sets for one singer, one song or one look at a window; a text that reads as the line it is part of; and
/// the audience's screen, as there is only one here.
const QSet<QByteArray> forTheNight{"selectedSingerIndex",
                                   "lyricsSyncMilliseconds",
                                   "equalizerAppliesToFiller",
                                   "libraryPageSize",
                                   "echoMix",
                                   "echoDelayMilliseconds",
                                   "echoFeedback",
                                   "chorusMix",
                                   "chorusRateHz",
                                   "chorusDepthMilliseconds",
                                   "reverbMix",
                                   "reverbRoomSize",
                                   "audienceMarqueeText",
                                   "audienceScreenIndex"};

/// Sets the property to something that it takes and did not have. False when it takes none of these.
bool changeValue(QObject &state, const QMetaProperty &property)
{
    const QVariant before = property.read(&state);
    QVariantList others;
    if (before.typeId() == QMetaType::Bool)
        others = {!before.toBool()};
    else if (before.typeId() == QMetaType::QString)
        others = {"dark",       "none",    "lcars",       "text",        "icon",         "linear",
                  "left",       "bottom",  "rightToLeft", "fullscreen",  "half",         "alwaysLast",
                  "single",     "delete",  "between",     "long",        "brushedMetal", "gold",
                  "flac",       "#123456", "/tmp",        "leftToRight", "aqua",         R"([{"title": "Wine"}])",
                  "Other words"};
    else if (before.typeId() == QMetaType::QStringList)
        others = {QStringList{"one", "two", "three", "four", "five"}};
    else if (before.typeId() == QMetaType::QVariantList)
        others = {QVariantList{41, 42, 43, 44, 45}, QVariantList{0.1, 0.2, 0.3, 0.4, 0.5},
                  QVariantList{QVariantMap{{"title", "Beer"}, {"text", "Two for one"}}}};
    else
        others = {
            before.toDouble() + 1, before.toDouble() - 1, before.toDouble() / 2, before.toDouble() + 10, 0.5, 9001};
    return std::ranges::any_of(others, [&](const QVariant &other) {
        return property.write(&state, other) && property.read(&state) != before;
    });
}

} // namespace

// A setting without its row in the tables works until the program is started again.
TEST_F(SettingsTest, EveryOneSurvivesARestart)
{
    start();
    state->setProperty("remoteQueuePort", freePort()); // the usual one may belong to a running program
    const QMetaObject *meta = state->metaObject();
    QMap<QByteArray, QVariant> chosen;
    for (int i = QObject::staticMetaObject.propertyCount(); i < meta->propertyCount(); ++i) {
        const QMetaProperty property = meta->property(i);
        if (property.isWritable() && !forTheNight.contains(property.name()))
            EXPECT_TRUE(changeValue(*state, property)) << property.name();
    }
    for (int i = QObject::staticMetaObject.propertyCount(); i < meta->propertyCount(); ++i) {
        if (meta->property(i).isWritable() && !forTheNight.contains(meta->property(i).name()))
            chosen[meta->property(i).name()] = read(meta->property(i).name());
    }
    restart();
    for (const auto &[name, value] : chosen.asKeyValueRange())
        EXPECT_EQ(read(name), value) << name.constData();
}

TEST_F(SettingsTest, NativeValuesPassTheirRules)
{
    const struct
    {
        const char *key;
        QVariant stored;
        const char *property;
        QVariant read;
    } cases[] = {
        {"playback/tempo", "2.0", "playbackTempo", 1.5},
        {"playback/jogSeconds", 90, "jogSeconds", 60},
        {"playback/karaokeSkipSeconds", 25, "karaokeSkipSeconds", 10},
        {"playback/introFadeSeconds", 45, "introFadeSeconds", 30},
        {"playback/musicVolume", "nan", "masterVolumeAtStartup", 0.85},
        {"playback/startStopProtection", "DoubleClick", "startStopProtection", "none"},
        {"playback/goColor", " #a1b2c3 ", "playbackGoColor", "#A1B2C3"},
        {"playback/hotColor", "hot", "playbackHotColor", "#D33F3F"},
        {"playback/proMode", true, "safetyMode", false},
        {"workflow/singerRotationInsertMode", " fair ", "singerRotationInsertMode", "fair"},
        {"application/fontSize", 40, "applicationFontSize", 26},
        {"application/dialogScreenIndex", 5, "dialogScreenIndex", 0},
        {"application/commandLabelMode", "icon", "playbackCommandLabelMode", "icon"},
        {"application/toolbarCommandLabelMode", "text", "toolbarCommandLabelMode", "text"},
        {"application/settingsPaneIndex", 14, "settingsPaneIndex", 13},
        {"interface/controlWidthScale", 0.1, "interfaceControlWidthScale", 0.75},
        {"layout/mainSingerColumnFraction", 0.3, "mainSingerColumnFraction", 0.36},
        {"layout/mainQueueColumnFraction", 0.25, "mainQueueColumnFraction", 0.22},
        {"library/commonSearchCacheWordLimit", 10, "commonSearchCacheWordLimit", 100},
        {"statistics/snapshotLimit", 5, "statisticsSnapshotLimit", 25},
        {"admin/passwordHash", QString(63, 'a'), "auditAdminPasswordSet", false},
        {"profile/name", "   ", "profileName", "Default"},
        {"appearance/mode", "Dark", "appearanceMode", "system"},
        {"appearance/animationMode", " long ", "animationMode", "long"},
        {"appearance/accentColor", "red", "accentColor", "#3f8cff"},
        {"appearance/skinPreset", "nowhere", "skinPreset", "default"},
        {"appearance/chromeThickness", "thick", "chromeThickness", 1.0},
        {"audience/marqueeDirection", "LTR", "audienceMarqueeDirection", "leftToRight"},
        {"audience/textFields", QStringList{" Hi ", "Two"}, "audienceTextFields",
         QStringList{"Hi", "Two", "Get ready for the next singer", "", ""}},
        {"audience/textFieldFontSizes", QVariantList{1, 300}, "audienceTextFieldFontSizes",
         QVariantList{12.0, 220.0, 34, 34, 34}},
        {"audience/screenIndex", 3, "audienceScreenIndex", 0},
        {"audience/scheduledAdIntervalSeconds", 7, "scheduledAudienceAdIntervalSeconds", 10},
        {"filler/mode", " Between Singers ", "fillerMode", "between"},
        {"filler/deckMode", "SINGLE", "fillerDeckMode", "single"},
        {"filler/trackBehavior", "Delete", "fillerTrackBehavior", "delete"},
        {"filler/crossfaderCurve", "LINEAR", "fillerCrossfaderCurve", "linear"},
        {"filler/playlistName", "Party", "fillerPlaylistName", "Party"},
        {"filler/tracks", QStringList{"/m/b.mp3"}, "fillerTracks", QStringList{"/m/a.mp3"}},
        {"filler/playlistsJson", QByteArray(R"({"Party":["/m/a.mp3","song.mp3",7]})"), "fillerPlaylistNames",
         QStringList{"Party"}},
        {"filler/currentIndex", 7, "fillerDeckAIndex", 0},
        {"remote/port", 80, "remoteQueuePort", 1024},
        {"library/mediaFolder", "file:///songs/karaoke/", "mediaFolder", "/songs/karaoke"},
        {"recording/defaultFormat", "wav", "recordingDefaultFormat", "kest-bundle"},
        {"profiles/activeVenueName", QString(100, 'v'), "activeDJVenueName", QString(80, 'v')},
    };
    {
        QSettings store;
        for (const auto &c : cases)
            store.setValue(c.key, c.stored);
    }
    start();
    for (const auto &c : cases)
        EXPECT_EQ(read(c.property), c.read) << c.key;
}

TEST_F(SettingsTest, DocumentWinsAndItsValuesPassTheirRules)
{
    QSettings().setValue("playback/jogSeconds", 20);
    writePortable(R"({"version": 7,
        "playback": {"jogSeconds": 7.5, "startStopProtection": "always", "doubleClickRequiredForPlayStop": false,
                     "proMode": true, "musicVolumePercent": 40, "masterVolumeAtStartup": "0.5", "playbackKeySemitones": -2.5},
        "application": {"commandLabels": "text", "commandLabelAreas": {"library": "both"}, "fontSize": 1e12},
        "appearance": {"theme": "Dark", "accent": "teal", "skinPreset": "custom",
                       "skin": {"canvas": "#abcdef", "border": "thick"},
                       "themeComponentMetrics": {"JukeboxButton": {"radius": 400, "9th": 1}, "a-b": {"x": 1}}},
        "audience": {"textFontSizes": [], "fieldFontSizes": ["40", 50], "scheduledAds": [{"title": "Beer"}, 5],
                     "backgroundImagesByPlatform": {"linux": " /p/../bar.png ", "windows": "C:/bar.png"}},
        "filler": {"playlistsByPlatform": {"linux": {"Default": [" /m//a.mp3 ", "C:/a.mp3", 3], "Slow": 5}}, "deckAEqualizerGains": [20, "x", -3],
                   "currentIndexByPlatform": {"linux": 2.5}, "crossfader": 1},
        "recording": {"destinationFolder": "C:/takes"},
        "remote": "off", "search": {"commonFilenameWords": 250.5}})");
    start();
    const struct
    {
        const char *property;
        QVariant value;
    } cases[] = {
        {"jogSeconds", 8},
        {"startStopProtection", "none"},
        {"safetyMode", false},
        {"musicVolume", 0.85}, // The start volume, which the document does not name as a number.
        {"playbackKeySemitones", -3},
        {"applicationFontSize", 26},
        {"libraryCommandLabelMode", "both"},
        {"singerCommandLabelMode", "text"},
        {"appearanceMode", "system"},
        {"accentColor", "#40C8E0"},
        {"themeComponentMetrics", QVariantMap{{"JukeboxButton", QVariantMap{{"radius", 256.0}}}}},
        {"audienceTextFieldFontSizes", QVariantList{58, 50.0, 34, 34, 34}},
        {"audienceBackgroundImagePath", "/bar.png"},
        {"fillerTracks", QStringList{"/m/a.mp3"}},
        {"fillerDeckAIndex", 0},
        {"fillerCrossfader", 0.0},
        {"remoteQueuePort", 8090},
        {"commonSearchCacheWordLimit", 251},
    };
    for (const auto &c : cases)
        EXPECT_EQ(read(c.property), c.value) << c.property;
    EXPECT_EQ(state->equalizer->fillerDeckAEqualizerGains().first(3), (QVariantList{12.0, 0.0, -3.0}));
    EXPECT_EQ(read("scheduledAudienceAds").toList().size(), 1);
    const QVariantMap skin = read("customSkinColors").toMap();
    EXPECT_EQ(skin.size(), 2);
    EXPECT_EQ(skin.value("canvas"), QVariant("#ABCDEF"));
}

TEST_F(SettingsTest, DocumentKeepsWhatOthersWroteAndForgetsWhatWasDeletedHere)
{
    start();
    auto &music = state->playlists->settings;
    music.fillerPlaylists = {{"Party", {"/m/a.mp3"}}, {"Slow", {"/m/b.mp3"}}};
    restart();
    QJsonObject edited = portable();
    QJsonObject filler = edited["filler"].toObject();
    QJsonObject playlists = filler["playlistsByPlatform"].toObject();
    ASSERT_TRUE(playlists["linux"].toObject().contains("Party"));
    playlists["windows"] = QJsonObject{{"Party", QJsonArray{"C:/a.mp3"}}};
    filler["playlistsByPlatform"] = playlists;
    filler["future"] = 1;
    edited["filler"] = filler;
    edited["lights"] = QJsonObject{{"dimmed", true}};
    writePortable(QJsonDocument(edited).toJson());
    restart();
    state->playlists->settings.fillerPlaylists.remove("Party");
    restart();
    EXPECT_EQ(read("fillerPlaylistNames").toStringList(), (QStringList{"Default", "Slow"}));
    EXPECT_FALSE(portable("filler/playlistsByPlatform/linux").toMap().contains("Party"));
    EXPECT_TRUE(portable("filler/playlistsByPlatform/windows").toMap().contains("Party"));
    EXPECT_EQ(portable("filler/future"), 1);
    EXPECT_EQ(portable("lights/dimmed"), true);
}

TEST_F(SettingsTest, StoreWithoutAStartVolumeStartsWithTheLastOne)
{
    QSettings().setValue("playback/musicVolume", 0.3);
    start();
    EXPECT_EQ(read("musicVolume"), 0.3);
}

TEST_F(SettingsTest, DeckBIsCuedBehindTheStoredTrack)
{
    QSettings().setValue("filler/tracks", QStringList{"/m/a.mp3", "/m/b.mp3", "/m/c.mp3"});
    QSettings().setValue("filler/trackBehavior", "delete");
    QSettings().setValue("filler/deckBConsumedTracks", QStringList{"/m/c.mp3"});
    QSettings().setValue("filler/currentIndex", 1);
    start();
    EXPECT_EQ(read("fillerDeckBIndex"), 0);
}

TEST(UpdateSettings, ChannelIsOneOfTwo)
{
    QSettings().setValue("updates/channel", " private");
    EXPECT_EQ(KestUpdateController().channel(), "stable");
    KestUpdateController controller;
    controller.setProperty("channel", " PRIVATE ");
    controller.setProperty("enabled", true);
    EXPECT_EQ(KestUpdateController().channel(), "private");
    EXPECT_TRUE(KestUpdateController().enabled());
}

// The deck equalizers travel only with the document, which is not read when nobody edited it.
TEST_F(SettingsTest, DeckEqualizersLastAsLongAsTheDocument)
{
    start();
    state->equalizer->settings.fillerDeckAEqualizerGains[4] = -6.0;
    restart();
    EXPECT_EQ(read("fillerDeckAEqualizerGains").toList()[4], -6.0);
    stop();
    QFile::remove(document);
    start();
    EXPECT_EQ(read("fillerDeckAEqualizerGains").toList()[4], 0.0);
}

TEST_F(SettingsTest, UnchangedSettingsTouchNoFile)
{
    start();
    set("profileName", "Uschi");
    state->music->settings.fillerDeckAGain = 0.3;
    state->rotation->marks.singerStates = {{3, "Away"}};
    restart();
    restart();
    const QString native = QSettings().fileName();
    const QDateTime longAgo = QDateTime::fromSecsSinceEpoch(1'000'000'000);
    for (const QString &path : {native, document}) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(longAgo, QFileDevice::FileModificationTime));
    }
    restart();
    stop();
    EXPECT_EQ(QFileInfo(native).lastModified(), longAgo);
    EXPECT_EQ(QFileInfo(document).lastModified(), longAgo);
}
