// Every file of a night that was used, spoilt in turn.
#include "platform/DamagedFiles.h"
#include "AppTest.h"
#include "SongFolder.h"
#include "TestFiles.h"
#include "base/EventReader.h"
#include "desk/SessionIdentity.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexFiles.h"
#include "library/MediaIndexing.h"
#include "operator/KestQtQuickOperatorState.h"
#include "platform/DataLocations.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "recovery/EventRecovery.h"
#include "reports/Statistics.h"
#include "rotation/SingerRotation.h"
#include "settings/Settings.h"
#include "shell/SettingsFileRepair.h"
#include "sound/Equalizer.h"
#include "sound/EqualizerFiles.h"
#include "soundboard/Soundboard.h"

#include <QDirIterator>
#include <QJsonDocument>
#include <QRegularExpression>
#include <QTest>

#include <sys/resource.h>

using namespace kest::qtquick;
using kest::test::contentOf;

namespace {

struct UsedHome : testing::Test
{
    const kest::test::SongFolder songs{{"Band - One.mp3", "Band - Two.mp3", "Band - Three.mp3"}};
    const QString settingsFile = QSettings().fileName();
    const QString home = QFileInfo(portableSettingsFilePath()).path();
    QMap<QString, QByteArray> healthy;
    std::unique_ptr<KestQtQuickOperatorState> state;

    void SetUp() override
    {
        start();
        state->mediaFolders->addMediaFolderSource(songs.path());
        ASSERT_TRUE(QTest::qWaitFor([&] { return state->mediaIndex->songCount() == 3; }, 30s));
        settle();
        state->profiles->createDJProfile("Ann", "secret");
        state->venues->createDJVenue(1, "The Anchor", "secret");
        state->rotation->addSinger("Bo");
        kest_core_restore_history_entry_with_song(state->core.get(), "/songs/a.mp3", "Song", "Band", 0, "Di", 100);
        state->refreshPublishedState();
        state->setProperty("jogSeconds", 9);
        state->equalizer->resetSingerDefaultEqualizer();
        state->statistics->captureStatisticsSnapshotNow();
        state->soundboardClips->saveSoundboardSet("Mine");
        settle();
        state.reset();
        for (const QString &path : files())
            healthy.insert(path, contentOf(path));
        takeDamagedFiles();
    }
    void TearDown() override
    {
        state.reset();
        healthy.clear();
        restoreHome();
    }

    QStringList files() const
    {
        QStringList paths;
        for (QDirIterator file(home, QDir::Files, QDirIterator::Subdirectories); file.hasNext();)
            paths.append(file.next());
        return paths;
    }
    void restoreHome()
    {
        for (const QString &path : files())
            QFile::remove(path);
        for (const auto &[path, bytes] : healthy.asKeyValueRange())
            ASSERT_TRUE(replaceWholeFile(path, bytes));
    }
    void settle()
    {
        QCoreApplication::processEvents();
        ASSERT_TRUE(QTest::qWaitFor([&] { return state->mediaWorkInFlight == 0; }, 30s));
    }
    void start()
    {
        repairSettingsFile(settingsFile);
        state = std::make_unique<KestQtQuickOperatorState>();
        state->session->confirmSessionReady();
        state->soundboardClips->refreshSoundboardClips();
        settle();
    }
    /// A short night that saves what it can. Answers what the operator was to be told.
    QList<DamagedFile> night()
    {
        start();
        state->equalizer->resetSingerDefaultEqualizer();
        state->rotation->addSinger("Cy");
        state->statistics->captureStatisticsSnapshotNow();
        state->soundboardClips->saveSoundboardSet("Tonight");
        state->recovery->saveEventRecovery();
        state->settings->saveAndSync();
        settle();
        state.reset();
        return takeDamagedFiles();
    }
};

} // namespace

TEST_F(UsedHome, EveryDamagedFileIsMentionedAndKept)
{
    const QString generation = readCurrentGeneration(songIndexDirectory());
    const struct
    {
        QString path;
        QString sound, mistyped; ///< A pattern, and what takes the place of its first match.
        QString mentionedAs = {};
    } cases[] = {
        {settingsFile, "automaticallyLoadLastSession=true", "automaticallyLoadLastSession=maybe"},
        {settingsFile, "\nitems=.*", "\nitems=7"},
        {settingsFile, R"(\\"venues\\":)", R"(\"venues\":7,\"was\":)"},
        {portableSettingsFilePath(), R"("jogSeconds": 9)", R"("jogSeconds": "nine")"},
        {profileSecurityStorePath({}), R"("mac": ".*")", R"("mac": 7)"},
        {eventRecoveryPaths().recoveryFile, R"("singers":)", R"("singers":7,"was":)"},
        {eventRecoveryPaths().recoveryFile, R"("current":{})", R"("current":"Bo")"},
        {eventRecoveryPaths().backupFile, R"("queue":\[\])", R"("queue":7)"},
        {remoteSingerStorePath(), R"("tags": \[)", R"("codeHash": 7, "tags": [)"},
        {soundboardSetsPath(), R"("name": "Mine")", R"("name": 7)"},
        {singerDefaultEqualizerPath(), R"("gains":)", R"("gains":7,"was":)"},
        {QDir(statisticsDirectory()).entryInfoList(QDir::Files).value(0).filePath(), "(?s).+",
         R"({"version":1,"snapshots":[{"historyCount":"many"}]})"},
        {songIndexDirectory() + "/current.txt", ".+", "[7]"},
        {generation + "/tracks.tsv", "\n0\t", "\nfirst\t", generation},
        {generation + "/manifest.json", R"("mediaRoot": ".*")", R"("mediaRoot": 7)", generation},
    };
    QSet<QString> seen;
    for (const auto &c : cases) {
        const QByteArray whole = healthy.value(c.path);
        const QRegularExpressionMatch place = QRegularExpression(c.sound).match(QString::fromUtf8(whole));
        ASSERT_TRUE(place.hasMatch()) << qPrintable(c.path + ": " + c.sound);
        QByteArrayList damages{
            QString::fromUtf8(whole).replace(place.capturedStart(), place.capturedLength(), c.mistyped).toUtf8()};
        if (!seen.contains(c.path)) // The settings file is cut within a line, or nothing would show it.
            damages << whole.left(whole.size() / 2).trimmed() << QByteArray(whole.size(), '\0');
        seen.insert(c.path);
        for (const QByteArray &damage : std::as_const(damages)) {
            SCOPED_TRACE(qPrintable(u"%1, damage %2"_s.arg(c.path + ' ' + c.sound).arg(damages.indexOf(damage))));
            restoreHome();
            ASSERT_TRUE(replaceWholeFile(c.path, damage));
            const QList<DamagedFile> told = night();
            EXPECT_FALSE(told.isEmpty());
            for (const DamagedFile &file : told)
                EXPECT_EQ(file.path.toStdString(), (c.mentionedAs.isEmpty() ? c.path : c.mentionedAs).toStdString());
            EXPECT_TRUE(std::ranges::any_of(files(), [&](const QString &path) { return contentOf(path) == damage; }));
        }
    }
}

/// The disk may be in order again by the time they are saved.
TEST_F(UsedHome, SettingsThatCannotBeOpenedOutliveTheNextSave)
{
    rlimit usual = {};
    ASSERT_EQ(getrlimit(RLIMIT_NOFILE, &usual), 0);
    const rlimit noFileMore = {0, usual.rlim_max};
    ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &noFileMore), 0);
    repairSettingsFile(settingsFile);
    ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &usual), 0);

    const QList<DamagedFile> told = takeDamagedFiles();
    ASSERT_EQ(told.size(), 1);
    ASSERT_TRUE(replaceWholeFile(settingsFile, "[later]\n"));
    EXPECT_EQ(contentOf(told.first().keptAs), healthy.value(settingsFile));
}

TEST_F(UsedHome, MistypedSettingsChangeNothing)
{
    QByteArray text = healthy.value(settingsFile);
    text.replace("LastSession=true", "LastSession=").replace("jogSeconds=9", "jogSeconds=nine");
    ASSERT_TRUE(replaceWholeFile(settingsFile, text));
    start();
    EXPECT_EQ(EventReader(state->core.get()).singerCount(), 1) << "the night should have come back";
    EXPECT_EQ(state->property("jogSeconds"), 9) << "the portable document still has it";

    state.reset();
    ASSERT_TRUE(replaceWholeFile(portableSettingsFilePath(), R"({"media": {"folders": 7, "activeFolders": "all"}})"));
    state = std::make_unique<KestQtQuickOperatorState>(); // before the returning night names its own folder
    EXPECT_EQ(state->mediaFolders->settings.activeMediaFolders, QStringList{songs.path()});
}

TEST_F(UsedHome, HealthyFilesAreNeverCalledDamaged)
{
    EXPECT_EQ(night().value(0).path.toStdString(), "");
    QJsonObject edited = QJsonDocument::fromJson(contentOf(portableSettingsFilePath())).object();
    edited["playback"] = QJsonObject{{"fromALaterVersion", "yes"}, {"safetyMode", QJsonValue::Null}};
    edited.remove("audio");
    ASSERT_TRUE(replaceWholeFile(portableSettingsFilePath(), QJsonDocument(edited).toJson()));
    ASSERT_TRUE(replaceWholeFile(settingsFile, contentOf(settingsFile).replace("\njogSeconds=9", "\nlater=a, b")));
    EXPECT_EQ(night().value(0).path.toStdString(), "");
}
