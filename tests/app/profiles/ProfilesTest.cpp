#include "ProfilesFixture.h"

#include "appearance/ThemePresets.h"
#include "music/MusicPlaylists.h"
#include "profiles/ProfileFile.h"
#include "reports/SessionHistory.h"

#include <sys/stat.h>

using namespace kest::qtquick;
using namespace kest::test;
using namespace Qt::StringLiterals;

namespace {

struct Profiles : kest::test::Desk
{
    const QString file = folder.filePath("night.kest-profile.json");

    void expectPreferences(const QJsonObject &expected) const
    {
        const QJsonObject present = preferences();
        for (const QString &key : expected.keys())
            EXPECT_EQ(present[key].toVariant(), expected[key].toVariant()) << key.toStdString();
    }
    void exportProfile(int index)
    {
        profiles().exportDJProfile(index, QUrl::fromLocalFile(folder.filePath("night")).toString());
        finishWriting();
    }
    void writeProfile(const QByteArray &profile)
    {
        write(file, R"({"schema": "kest-dj-profile-v1", "profile": )" + profile + "}");
    }
    /// A profile with one venue, where so many songs were sung.
    void storeBusyVenue(int performances)
    {
        QJsonArray history;
        for (int i = 0; i < performances; ++i)
            history.append(QJsonObject{{"singer", "Ann"}, {"path", "/songs/a.mp3"}, {"playedAt", i}});
        const QJsonObject settings{{"jogSeconds", 7}};
        const QJsonObject venue{{"id", "v"}, {"settings", settings}, {"repository", QJsonObject{{"history", history}}}};
        profiles().settings.djProfiles = {
            QJsonObject{{"id", "a"}, {"settings", settings}, {"venues", QJsonArray{venue}}}};
    }
};

} // namespace

TEST_F(Profiles, EachDjFindsTheirOwnSetUpBehindTheirPassword)
{
    set("skinPreset", "ocean");
    set("jogSeconds", 11);
    state->playlists->settings.fillerTracks = {"/m/ann.mp3"};
    profiles().createDJProfile("Ann", "secret");
    const QJsonObject anns = preferences();
    profiles().createDJProfile("", "");
    set("skinPreset", "sunset");
    ASSERT_TRUE(profiles().loadDJProfile(0, ""));
    EXPECT_EQ(read("jogSeconds"), 5);
    restart();

    EXPECT_EQ(column("djProfileRows", "name"), (QStringList{"Default", "Ann", "DJ Profile 2"}));
    for (const int malformed : {-1, 3})
        EXPECT_FALSE(profiles().loadDJProfile(malformed, ""));
    EXPECT_FALSE(profiles().loadDJProfile(1, "Secret"));
    profiles().saveDJProfile(1, "Thief", "", "");
    profiles().renameDJProfile(1, "Thief", "");
    profiles().deleteDJProfile(1, "");
    EXPECT_EQ(status(), "Profile password is incorrect");
    ASSERT_TRUE(profiles().loadDJProfile(1, "secret"));
    EXPECT_EQ(status(), "Profile loaded: Ann");
    expectPreferences(anns);
    EXPECT_EQ(column("djProfileRows", "themePreset"), (QStringList{"default", "ocean", "sunset"}));

    profiles().saveDJProfile(1, " ", "", "");
    EXPECT_EQ(column("djProfileRows", "isProtected").at(1), "false") << "a blank password removes the old one";
    profiles().deleteDJProfile(1, "");
    EXPECT_EQ(status(), "Profile deleted: Ann");
    EXPECT_EQ(read("profileName"), "Default");
    expectPreferences(anns);
}

/// What was changed since the last save is not the profile's yet, but it is the DJ's.
TEST_F(Profiles, ChoiceOfTheLastRunsProfileChangesNothing)
{
    profiles().createDJProfile("Ann", "secret");
    set("jogSeconds", 17);
    state->playlists->settings.fillerPlaylists["Friday"] = {"/m/a.mp3"};
    restart();
    const QJsonObject left = preferences();
    EXPECT_FALSE(profiles().loadDJProfile(1, ""));
    ASSERT_TRUE(profiles().loadDJProfile(1, "secret"));
    expectPreferences(left);
    ASSERT_TRUE(profiles().loadDJProfile(1, "secret"));
    EXPECT_EQ(read("jogSeconds"), 5) << "from the Profiles window it loads what was saved";
}

TEST_F(Profiles, NoChoiceOfAProfileLosesAPlaylist)
{
    const auto playlists = [this] { return state->playlists->settings.fillerPlaylists; };
    profiles().createDJProfile("Max", "");
    state->playlists->settings.fillerPlaylists["Friday"] = {"/m/max.mp3"};
    profiles().createDJProfile("Ann", "");
    state->playlists->settings.fillerPlaylists["Friday"] = {"/m/ann.mp3"};
    restart();
    ASSERT_TRUE(profiles().loadDJProfile(0, ""));
    state->playlists->settings.fillerPlaylists["Friday"] = {"/m/slip.mp3"};
    ASSERT_TRUE(profiles().loadDJProfile(1, ""));
    EXPECT_EQ(playlists()["Friday"], QStringList{"/m/max.mp3"});
    EXPECT_EQ(playlists()["Friday 2"], QStringList{"/m/slip.mp3"}) << "Default has no place for it";
    ASSERT_TRUE(profiles().loadDJProfile(2, ""));
    EXPECT_EQ(playlists()["Friday"], QStringList{"/m/ann.mp3"});
    EXPECT_FALSE(playlists().contains("Friday 2")) << "it is Max's now";
}

TEST_F(Profiles, ProfileCannotSwitchTheChoiceAtTheStartOff)
{
    writeProfile(R"({"name": "Old", "settings": {"showProfileChooserAtStartup": false, "jogSeconds": 9}})");
    ASSERT_TRUE(profiles().importDJProfile(file, true)) << status().toStdString();
    EXPECT_EQ(read("jogSeconds"), 9);
    EXPECT_EQ(read("showProfileChooserAtStartup"), true);
    state->setProperty("showProfileChooserAtStartup", false);
    ASSERT_TRUE(profiles().loadDJProfile(0, ""));
    EXPECT_EQ(read("showProfileChooserAtStartup"), true) << "but bring it back";
}

TEST_F(Profiles, ListHoldsFifty)
{
    for (int i = 0; i < 51; ++i)
        profiles().createDJProfile("", "");
    EXPECT_EQ(status(), "Profile limit reached");
    EXPECT_FALSE(profiles().importDJProfile(file, true));
    EXPECT_EQ(status(), "Profile limit reached");
    EXPECT_EQ(profiles().settings.djProfiles.size(), 50);
}

TEST_F(Profiles, ApplyingMendsWhatItReads)
{
    const struct
    {
        const char *document, *expected;
    } cases[] = {
        {R"({"applicationFontSize": 12.5, "karaokeSkipSeconds": 25, "jogSeconds": "9"})",
         R"({"applicationFontSize": 14, "karaokeSkipSeconds": 10, "jogSeconds": 5})"},
        {R"({"appearanceMode": "Dark", "fillerDeckMode": "SINGLE", "singerCommandLabelMode": " icon"})",
         R"({"appearanceMode": "system", "fillerDeckMode": "single", "singerCommandLabelMode": "both"})"},
        {R"({"proMode": true})", R"({"safetyMode": false})"},
        {R"({"proMode": true, "safetyMode": true})", R"({"safetyMode": true})"},
        {R"({"playbackGoColor": "#111111", "lyricDisplayColor": "#abcdef "})", R"({"lyricDisplayColor": "#ABCDEF"})"},
        {R"({"playbackGoColor": "red", "lyricDisplayColor": "red"})",
         R"({"playbackGoColor": "#18A957", "lyricDisplayColor": "#ABCDEF"})"},
        {R"({"fillerDeckAAutoFadeEnabled": false, "themeEffects": {"light": {"x": 11}}})",
         R"({"fillerDeckAAutoFadeEnabled": false, "themeEffects": {"light": {"x": 10}}})"},
        {"{}", R"({"fillerDeckAAutoFadeEnabled": true, "themeEffects": {}})"},
        {R"({"fillerTracks": ["/a/../b.mp3", " "], "fillerPlaylistName": "New"})", R"({"fillerTracks": ["/b.mp3"]})"},
        {R"({"fillerPlaylists": {"One": [" /c.mp3 "]}, "fillerPlaylistName": "One", "fillerTracks": []})",
         R"({"fillerTracks": ["/c.mp3"], "fillerPlaylists": {"One": ["/c.mp3"]}})"},
    };
    for (const auto &c : cases) {
        state->settings->applyDJProfileSettings(json(c.document));
        SCOPED_TRACE(c.document);
        expectPreferences(json(c.expected));
    }
    state->settings->applyDJProfileSettings(
        json(R"({"hotkeys": {"showQueueTab": "Ctrl+Q", "addSinger": "", "openSearch": "ctrl+j"}})"));
    const QJsonValue keys = preferences().value("hotkeys");
    EXPECT_EQ((QJsonArray{keys["showQueueTab"], keys["addSinger"], keys["openSearch"]}),
              (QJsonArray{"Alt+Q", "", "Ctrl+J"}));
}

TEST_F(Profiles, ValidationNamesTheFirstOffence)
{
    const struct
    {
        const char *document, *message;
    } cases[] = {
        {R"({"proMode": true, "dialogScreenIndex": 64, "lyricDisplayScale": 1.50005, "hotkeys": {"showHistoryDialog": "F8"}})",
         ""},
        {R"({"zeta": 1, "alpha": 1, "jogSeconds": 0})", "s: unknown preference 'alpha'"},
        {R"({"": 1})", "s: unknown preference ''"},
        {R"({"safetyMode": 1, "accentColor": 5})", "s: safetyMode must be true or false"},
        {R"({"accentColor": "#A1B2C3\n", "audienceBackgroundColor": ""})",
         "Profile file has an invalid color: s.accentColor"},
        {R"({"audienceTextColors": ["#FFFFFF", 1]})", "Profile file has an invalid color: s.audienceTextColors[1]"},
        {R"({"customSkinColors": {"glow": "#FFFFFF"}})", "s: customSkinColors.glow is unknown"},
        {R"({"appearanceMode": "Dark", "animationMode": 1})",
         "s: appearanceMode has an unsupported value 'Dark' (expected one of: dark, light, system)"},
        {R"({"themeEffects": {"light": {"intensity": 11}}})", "s: themeEffects.light.intensity is invalid"},
        {R"({"themeEffects": {"light\n": {}}})", "s: themeEffects has an invalid group"},
        {R"({"skinPreset": "%2", "themeBasePreset": "custom"})", "s: skinPreset has an unsupported value '%2'"},
        {R"({"chromeTrim": "tin"})", "s: chromeTrim has an unsupported value 'tin' (expected one of: automatic, "
                                     "cherry, chrome, cream, gold, turquoise)"},
        {R"({"jogSeconds": 5.5, "appVolume": 1.5})", "s: jogSeconds must be a whole number"},
        {R"({"appVolume": 1.5, "audienceMarqueeSpeed": 0})", "s: appVolume is outside 0-1 (got 1.5)"},
        {R"({"lyricDisplayScale": 1.5002})", "s: lyricDisplayScale is outside the supported range (got 1.5002)"},
        {R"({"audienceMarqueeDirection": "left"})", "s: audienceMarqueeDirection has an unsupported value 'left'"},
        {R"({"hotkeys": {"showQueueTab": "ctrl+q"}})", "s: hotkeys.showQueueTab uses a reserved shortcut"},
        {R"({"mediaFolders": ["  "]})", "s: mediaFolders[0] cannot be empty"},
        {R"({"audienceTextFieldXPositions": [10.5]})",
         "s: audienceTextFieldXPositions[0] is outside the supported range (got 10.5)"},
        {R"({"fillerPlaylists": {"Main": [""]}})", "s: fillerPlaylists.Main[0] is invalid"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(state->settings->validateImportedDJProfileSettings(json(c.document), "s").toStdString(), c.message);
    // A row without a check would let anything in.
    for (const QString &key : preferences().keys())
        EXPECT_NE(state->settings->validateImportedDJProfileSettings({{key, QJsonValue()}}, "s"), "")
            << key.toStdString();
}

TEST_F(Profiles, EveryPresetTravels)
{
    for (const QString &preset : themePresetIds()) {
        set("skinPreset", preset);
        profiles().createDJProfile("Ann", "");
        const QJsonObject before = preferences();
        exportProfile(1);
        profiles().deleteDJProfile(1, "");
        profiles().loadDJProfile(0, "");
        ASSERT_TRUE(profiles().importDJProfile(file, true)) << preset.toStdString() << ": " << status().toStdString();
        SCOPED_TRACE(preset.toStdString());
        expectPreferences(before);
        profiles().deleteDJProfile(1, "");
    }
}

TEST_F(Profiles, EverySettingTravels)
{
    const QJsonObject usual = preferences();
    QJsonObject moved =
        json(R"({"appearanceMode": "light", "animationMode": "long", "operatorWindowOpenMode": "fullscreen",
        "startStopProtection": "doubleClick", "singerRotationInsertMode": "fair", "fillerDeckMode": "single",
        "skinPreset": "custom", "themeBasePreset": "ocean", "chromePreset": "aqua", "chromeTrim": "gold",
        "chromeTexture": "enamel", "audienceMarqueeDirection": "leftToRight", "audienceProgressBarPosition": "bottom",
        "fillerMode": "after", "fillerCrossfaderCurve": "linear", "fillerPlaylistName": "Late", "fillerTracks": ["/a.mp3"],
        "fillerPlaylists": {"Late": ["/a.mp3"]}, "customSkinColors": {"canvas": "#010203"}, "dialogScreenIndex": 0,
        "themeEffects": {"a": {"b": 1}}, "themeComponentMetrics": {"c": {"d": 2}}, "audienceTextFields": ["a", "b", "c", "d", "e"]})");
    const QStringList fixed{"equalizerAppliesToFiller", "fillerDeckAEqualizerGains", "fillerDeckBEqualizerGains",
                            "remoteQueueServerEnabled", "showProfileChooserAtStartup"};
    const auto accepts = [this](const QString &key, const QJsonValue &value) {
        return state->settings->validateImportedDJProfileSettings({{key, value}}, "").isEmpty();
    };
    for (const QString &key : usual.keys()) {
        const QJsonValue value = usual[key];
        QJsonObject keys = value.toObject();
        keys["addSinger"] = "Ctrl+J";
        QJsonArray numbers, colors;
        while (numbers.size() < value.toArray().size()) {
            numbers.append(12);
            colors.append("#123456");
        }
        const QJsonArray candidates{
            !value.toBool(), value.toDouble() + 1, value.toDouble() * 0.75, "#123456", "icon", numbers, colors, keys};
        for (const QJsonValue &candidate : candidates) {
            if (!moved.contains(key) && !fixed.contains(key) && candidate != value && accepts(key, candidate))
                moved[key] = candidate;
        }
        EXPECT_TRUE(moved.contains(key) || fixed.contains(key)) << key.toStdString();
    }
    writeProfile(QJsonDocument(QJsonObject{{"settings", moved}}).toJson());
    ASSERT_TRUE(profiles().importDJProfile(file, true)) << status().toStdString();
    expectPreferences(moved);
}

TEST_F(Profiles, ImportBuildsANewProfileOrReplacesTheSelectedOne)
{
    writeProfile(
        R"({"id": "x", "name": "default", "settings": {"jogSeconds": 9, "mediaFolder": "/m"}, "defaultVenueId": "b",
        "venues": [7, {"settings": {"fillerTracks": []}},
                   {"id": "b", "sharedRepositoryId": "bar", "settings": {"jogSeconds": 8},
                    "repository": {"singers": [{"id": 1, "name": "Bo"}]}}]})");
    const QVariantMap verdict = profiles().preflightDJProfileImport(file);
    EXPECT_EQ((QVariantList{verdict["venueCount"], verdict["singerCount"], verdict["canReplace"]}),
              (QVariantList{1, 1, false}));
    EXPECT_FALSE(profiles().importDJProfile(file));
    EXPECT_EQ(status(), "Create or load your own profile before importing profile settings");

    ASSERT_TRUE(profiles().importDJProfile(file, true));
    EXPECT_EQ(status(), "Profile imported: default 2");
    EXPECT_EQ(read("activeDJVenueName"), "Venue 1");
    EXPECT_EQ(column("activeDJVenueRows", "shared"), QStringList{"false"});
    EXPECT_EQ(read("jogSeconds"), 8);
    EXPECT_EQ(EventReader(state->core.get()).singerCount(), 1);

    profiles().createDJProfile("Ann", "secret");
    ASSERT_TRUE(profiles().importDJProfile(file));
    EXPECT_EQ(column("djProfileRows", "name"), (QStringList{"Default", "default 2", "Ann"}));
    EXPECT_EQ(read("activeDJVenueRows").toList().size(), 1);
    EXPECT_FALSE(profiles().loadDJProfile(2, ""));
}

TEST_F(Profiles, BadFileChangesNothing)
{
    const auto refusal = [this](const QString &path) {
        EXPECT_FALSE(profiles().importDJProfile(path, true));
        EXPECT_EQ(profiles().preflightDJProfileImport(path)["message"], status());
        return status().toStdString();
    };
    EXPECT_EQ(refusal(file), "Could not open profile: No such file or directory");
    ASSERT_EQ(mkfifo(folder.filePath("pipe").toUtf8(), 0600), 0);
    EXPECT_EQ(refusal(folder.filePath("pipe")), "Could not open profile: Not a regular file");
    write(file, "{}");
    EXPECT_EQ(refusal(file), "Profile file uses an unsupported format");
    for (const auto &[profile, message] : std::initializer_list<std::pair<const char *, const char *>>{
             {"{", "Profile file is invalid"},
             {"{}", "Profile file is missing profile data"},
             {R"({"settings": {"mediaFolder": "/m"}})", "Profile file is missing saved settings"},
             {R"({"settings": {"jogSeconds": 9}, "venues": [{}, {"settings": {"x": 1}}]})",
              "venues.1.settings: unknown preference 'x'"}}) {
        writeProfile(profile);
        EXPECT_EQ(refusal(file), message);
    }
    EXPECT_TRUE(profiles().settings.djProfiles.isEmpty());
    EXPECT_EQ(read("jogSeconds"), 5);
}

TEST_F(Profiles, NoExportIsTooLargeToImport)
{
    storeBusyVenue(30'000);
    exportProfile(1);
    EXPECT_EQ(status(), "Profile exported: night.kest-profile.json");
    EXPECT_EQ(profiles().preflightDJProfileImport(file)["historyCount"], 30'000);

    const auto sizeWithin = [this](qint64 limit) {
        const QString failure = writeProfileFile(file, {{"name", "Ann"}}, limit);
        return failure.isEmpty() ? QFileInfo(file).size() : 0;
    };
    const qint64 indented = sizeWithin(1000), compact = sizeWithin(indented - 1);
    EXPECT_LT(compact, indented);
    EXPECT_GT(compact, 0);
    EXPECT_EQ(sizeWithin(compact - 1), 0);
    EXPECT_EQ(QFileInfo(file).size(), compact) << "the last one that fitted is still there";
}

TEST_F(Profiles, ExportMakesNoFolder)
{
    profiles().createDJProfile("Ann", "");
    profiles().exportDJProfile(1, folder.filePath("missing/night"));
    finishWriting();
    EXPECT_EQ(status(), "Could not finish profile export: No such file or directory");
    EXPECT_FALSE(QFileInfo::exists(folder.filePath("missing")));
}

TEST_F(Profiles, NextDjFindsTheSessionHistoryLocked)
{
    state->sessionHistory->setAuditAdminPassword("owner password", "owner password");
    state->sessionHistory->unlockAuditAdmin("owner password");
    ASSERT_EQ(read("auditAdminUnlocked"), true);
    const QVariant visible = read("auditAdminVisible");
    profiles().loadDJProfile(0, "");
    EXPECT_EQ(read("auditAdminUnlocked"), false);
    EXPECT_EQ(read("auditAdminVisible"), visible);
}
