// The preferences on their way into the selected DJ profile.
#include "SettingsFixture.h"

#include "hotkeys/Hotkeys.h"
#include "music/MusicPlaylists.h"
#include "profiles/DjProfiles.h"
#include "profiles/ProfileList.h"
#include "profiles/ProfilePasswords.h"
#include "settings/Settings.h"

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// Ann has a password, Bo has none. Both play at a venue with the same id.
const char *const storedProfiles = R"([
    {"id": "a", "name": "Ann", "settings": {"jogSeconds": 30}, "venues": [{"id": "v", "settings": {"jogSeconds": 31}}]},
    {"id": "b", "name": " B\to ", "settings": {"jogSeconds": 40}, "defaultVenueId": "v",
     "venues": [{"id": "u", "settings": {"jogSeconds": 41}}, {"id": "v", "repository": {"singers": []}}]}])";

struct ProfileSync : SettingsTest
{
    const QJsonArray before = QJsonDocument::fromJson(storedProfiles).array();

    void startWith(const QString &selectedId)
    {
        stop();
        QJsonArray profiles = before;
        QJsonObject ann = profiles[0].toObject();
        ann["passwordHash"] = legacyPasswordHash("secret");
        profiles[0] = ann;
        QSettings().setValue("profiles/items", QJsonDocument(profiles).toJson());
        QSettings().setValue("profiles/selectedId", selectedId);
        QSettings().setValue("profiles/selectedVenueId", "v");
        start();
    }
    QJsonArray stored() const
    {
        EXPECT_TRUE(state->settings->saveAndSync());
        return QJsonDocument::fromJson(QSettings().value("profiles/items").toByteArray()).array();
    }
    QVariantMap row(int index) const { return read("djProfileRows").toList().value(index).toMap(); }
};

} // namespace

TEST_F(ProfileSync, ThemeReachesTheSelectedProfileAndItsVenueAlone)
{
    startWith("b");
    state->profiles->completeStartupProfileSelection();
    state->playlists->settings.fillerTracks = {"/m/a.mp3"};
    set("jogSeconds", 9);
    EXPECT_EQ(stored(), before) << "only a change of the theme is copied";
    set("skinPreset", "ocean");

    const QJsonArray after = stored();
    const QJsonValue bo = after[1], venue = bo["venues"][1];
    EXPECT_EQ(bo["settings"]["skinPreset"], "ocean");
    EXPECT_EQ(bo["settings"]["jogSeconds"], 9);
    EXPECT_EQ(bo["settings"]["fillerPlaylists"]["Default"], QJsonArray{"/m/a.mp3"});
    EXPECT_EQ(venue["settings"]["skinPreset"], "ocean");
    EXPECT_EQ(venue["settings"].toObject().size(), bo["settings"].toObject().size() - 3) << "no playlists";
    EXPECT_TRUE(venue["repository"].isObject());
    EXPECT_EQ(bo["defaultVenueId"], "v");
    EXPECT_EQ(bo["venues"][0], before[1]["venues"][0]);
    EXPECT_EQ(after[0], before[0]);
    EXPECT_EQ(row(2)["themePreset"], "ocean");
}

TEST_F(ProfileSync, NoOtherSelectionChangesAProfile)
{
    int size = 14;
    for (const char *selected : {"default", "", "deleted", "B", "b", "a"}) {
        startWith(selected);
        set("applicationFontSize", ++size);
        EXPECT_EQ(stored(), before) << selected;
    }
    // Bo's and Ann's were spared because nobody had chosen them yet.
    state->profiles->completeStartupProfileSelection();
    set("applicationFontSize", 25);
    EXPECT_EQ(stored().at(0)["settings"]["applicationFontSize"], 25);
}

TEST_F(ProfileSync, ThemeOfALockedRunStaysOutOfTheProfilesThatReturn)
{
    startWith("b");
    stop();
    const QString path = profileSecurityStorePath({});
    const QByteArray passwords = contentOf(path);
    write(path, "damaged");
    start();
    set("skinPreset", "ocean");
    stop();
    write(path, passwords);
    start();
    set("skinPreset", "sunset");
    EXPECT_EQ(stored(), before);
}

TEST_F(ProfileSync, RowsNameEveryProfile)
{
    startWith("b");
    const auto summary = [this](int index) {
        const QVariantMap map = row(index);
        return QVariantList{map["name"], map["isDefault"], map["isProtected"], map["isSelected"]};
    };
    EXPECT_EQ(summary(0), (QVariantList{"Default", true, false, false}));
    EXPECT_EQ(summary(1), (QVariantList{"Ann", false, true, false}));
    EXPECT_EQ(summary(2), (QVariantList{"Bo", false, false, true}));
    startWith("deleted");
    EXPECT_EQ(read("selectedDJProfileId"), "default");
}

// A row that names the wrong member would store another preference under this name.
TEST_F(ProfileSync, CapturedMembersAreWhatThePropertiesReport)
{
    start();
    const QStringList keys = state->settings->currentDJProfileSettings().keys();
    ASSERT_FALSE(keys.isEmpty());
    for (const QString &key : keys) {
        const QByteArray name = key.toLatin1().replace("remoteQueueServer", "remoteQueue");
        const QVariant value = read(name);
        if (value.typeId() == QMetaType::Bool)
            state->setProperty(name, !value.toBool());
        else if (value.typeId() == QMetaType::Int || value.typeId() == QMetaType::Double)
            state->setProperty(name, value.toDouble() * 0.75);
        else if (value.toString().startsWith('#'))
            state->setProperty(name, QString::asprintf("#%06X", int(keys.indexOf(key))));
        if (key != "hotkeys" && key != "fillerPlaylists") {
            EXPECT_EQ(state->settings->currentDJProfileSettings().value(key), QJsonValue::fromVariant(read(name)))
                << name.constData();
        }
    }
}

TEST_F(ProfileSync, BuiltInProfileResetsAllButPlaylistsAndVolume)
{
    start();
    QJsonObject expected = state->settings->defaultDJProfileSettings();
    set("skinPreset", "ocean");
    set("jogSeconds", 9);
    set("fillerTrackBehavior", "delete");
    set("appVolume", 0.25);
    state->hotkeys->setHotkeySequence("addSinger", "Ctrl+M");
    state->playlists->settings.fillerTracks = {"/m/a.mp3"};
    restart();
    expected["appVolume"] = 0.25;
    expected["fillerTracks"] = QJsonArray{"/m/a.mp3"};
    expected["fillerPlaylists"] = QJsonObject{{"Default", QJsonArray{"/m/a.mp3"}}};
    EXPECT_EQ(state->settings->defaultDJProfileSettings(), expected);
    EXPECT_EQ(state->settings->currentDJProfileSettings().value("hotkeys")["addSinger"], "Ctrl+M");
}

TEST(ProfileThemePreview, ShowsTheColoursThatTheProfileWouldHave)
{
    const QJsonObject presets =
        QJsonDocument::fromJson(R"({"default": {"name": "Plain", "skin": {"surface": "#010101"}},
        "custom": {"name": "From a file", "skin": {"surface": "#020202"}},
        "sea": {"skin": {"surface": "#0000aa", "accent": "#00aaaa"}, "darkSkin": {"surface": "#000022", "raised": "#000033"}}})")
            .object();
    const struct
    {
        const char *settings, *shown;
    } cases[] = {
        {"{}", "Plain #4F9BFF #010101 #2A3038"},
        {R"({"skinPreset": "Sea", "accentColor": " #abcdef "})", "Plain #ABCDEF #010101 #2A3038"},
        {R"({"skinPreset": "sea", "accentColor": "red"})", "sea #00AAAA #0000AA #2A3038"},
        {R"({"skinPreset": "sea", "appearanceMode": "dark"})", "sea #00AAAA #000022 #2A3038"},
        {R"({"skinPreset": "sea", "appearanceMode": "light"})", "sea #00AAAA #0000AA #2A3038"},
        {R"({"skinPreset": "custom", "customSkinColors": {"surface": "#123456"}})",
         "Plain Custom #4F9BFF #123456 #2A3038"},
        {R"({"skinPreset": "custom", "themeBasePreset": "sea", "appearanceMode": "dark",
             "customSkinColors": {"surface": "blue", "raised": "#123456"}})",
         "sea Custom #00AAAA #0000AA #2A3038"},
    };
    for (const auto &c : cases) {
        const QVariantMap preview =
            profileThemePreview(QJsonDocument::fromJson(c.settings).object(), presets, {"default", "sea", "custom"});
        QStringList shown;
        for (const char *key : {"themeName", "themeAccent", "themeSurface", "themeRaised"})
            shown.append(preview[key].toString());
        EXPECT_EQ(shown.join(' ').toStdString(), c.shown) << c.settings;
    }
}
