// A profile with a venue: made, loaded, exported, judged, imported and deleted.
#include "selftest/startup/UiSmokeChecks.h"

#include "appearance/Appearance.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"

namespace kest::qtquick {

namespace {

class ProfileScenes
{
public:
    ProfileScenes(KestQtQuickOperatorState &state, const QDir &folder) : show(state), m_folder(folder) {}

    Verdict run()
    {
        profiles.createDJProfile("UI Smoke Profile", {});
        const bool created = profileCount() == m_row + 1 && profiles.profileName() == "UI Smoke Profile";
        const bool loaded = bringsItsSettingsBack();
        venues.createDJVenue(m_row, "UI Smoke Venue", {});
        const bool venue = hasTheVenue() && venues.activeDJVenueName() == "UI Smoke Venue";
        const bool venueLoaded = venueBringsItsSettingsBack();

        profiles.createDJProfile("UI Smoke Other Profile", {});
        const bool hidden = venues.activeDJVenueRows().isEmpty();
        profiles.deleteDJProfile(m_row + 1, {});
        load(m_row);
        const bool visible = hasTheVenue();
        profiles.renameDJProfile(m_row, "UI Smoke Renamed", {});
        const bool renamed = isRenamed();

        clearOutput(m_export);
        profiles.exportDJProfile(m_row, m_export);
        const bool exported = waitForOperatorIdle(show) && QFileInfo(m_export).size() > 0;
        const bool corrupt = refuses(judge("corrupt", {{"accentColor", "#9AD9FFs"}}), {"accentColor"});
        const bool oversized =
            refuses(judge("oversized", {{"applicationFontSize", 200}}), {"applicationFontSize", "200"});
        const bool midnight = judge("midnight", {{"skinPreset", "midnight"},
                                                 {"themeBasePreset", "midnight"},
                                                 {"chromePreset", "midnight"},
                                                 {"chromeTexture", "midnightMist"},
                                                 {"chromeTrim", "automatic"}})["valid"]
                                  .toBool();
        const bool imported = importReplacesItsNamesake();
        const bool venueImported = hasTheVenue();
        profiles.deleteDJProfile(m_row, {});
        const bool defaultLoaded = defaultLeavesOnlyTheTracks();

        return {created && loaded && renamed && venue && venueLoaded && hidden && visible && exported && corrupt &&
                    oversized && midnight && imported && venueImported && defaultLoaded && profileCount() == m_row,
                detailText("created=%1 loaded=%2 renamed=%3 venue=%4/%5 hidden=%6 visible=%7 exported=%8 corrupt=%9 "
                           "oversized=%10 midnight=%11 imported=%12 venueImported=%13 default=%14 finalCount=%15/%16",
                           created, loaded, renamed, venue, venueLoaded, hidden, visible, exported, corrupt, oversized,
                           midnight, imported, venueImported, defaultLoaded, profileCount(), m_row)};
    }

private:
    bool bringsItsSettingsBack()
    {
        show.music->setFillerMode("continuous");
        profiles.saveDJProfile(m_row, "UI Smoke Profile", {}, {});
        show.music->setFillerMode("off");
        load(m_row);
        return show.music->fillerMode() == "continuous";
    }

    bool venueBringsItsSettingsBack()
    {
        show.music->setFillerMode("off");
        venues.loadActiveDJVenue(0);
        waitForOperatorIdle(show);
        return show.music->fillerMode() == "continuous";
    }

    /// What the import would say of the export with these settings changed.
    QVariantMap judge(const QString &name, const QJsonObject &changes)
    {
        const QString path = m_folder.filePath(detailText("profile-smoke-%1.kest-profile.json", name));
        clearOutput(path);
        if (QJsonObject document = readJsonReportFile(m_export); !document.isEmpty()) {
            QJsonObject profile = document["profile"].toObject(), settings = profile["settings"].toObject();
            for (auto change = changes.begin(); change != changes.end(); ++change)
                settings[change.key()] = change.value();
            profile["settings"] = settings;
            document["profile"] = profile;
            writeJsonReportFile(path, document);
        }
        return profiles.preflightDJProfileImport(path);
    }

    static bool refuses(const QVariantMap &verdict, const QStringList &naming)
    {
        const auto named = [&](const QString &word) { return verdict["message"].toString().contains(word); };
        return !verdict["valid"].toBool() && std::ranges::all_of(naming, named);
    }

    bool importReplacesItsNamesake()
    {
        profiles.deleteDJProfile(m_row, {});
        profiles.createDJProfile("UI Smoke Renamed", {});
        profiles.importDJProfile(m_export, false, {});
        waitForOperatorIdle(show);
        return profileCount() == m_row + 1 && isRenamed();
    }

    bool defaultLeavesOnlyTheTracks()
    {
        const QStringList tracks = show.playlists->fillerTracks();
        show.music->setFillerMode("continuous");
        show.appearance->setSkinPreset("lcars");
        return load(0) && profiles.profileName() == "Default" && show.music->fillerMode() == "off" &&
               show.appearance->skinPreset() == "default" && show.playlists->fillerTracks() == tracks;
    }

    bool load(int row) { return profiles.loadDJProfile(row, {}) && waitForOperatorIdle(show); }
    int profileCount() const { return int(profiles.djProfileRows().size()); }
    bool isRenamed() const { return rowField(profiles.djProfileRows(), m_row, "name") == "UI Smoke Renamed"; }
    bool hasTheVenue() const
    {
        const QVariantList rows = venues.activeDJVenueRows();
        return rows.size() == 1 && rowField(rows, 0, "name") == "UI Smoke Venue";
    }

    KestQtQuickOperatorState &show;
    DjProfiles &profiles = *show.profiles;
    DjVenues &venues = *show.venues;
    const QDir m_folder;
    const QString m_export = m_folder.filePath("profile-smoke.kest-profile.json");
    const int m_row = profileCount(); ///< Where the new profile will stand.
};

} // namespace

Verdict checkProfiles(KestQtQuickOperatorState &show, const QDir &folder)
{
    return ProfileScenes(show, folder).run();
}

} // namespace kest::qtquick
