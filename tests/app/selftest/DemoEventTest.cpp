#include "selftest/DemoEvent.h"

#include "EventFixture.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/Transport.h"
#include "remote/RemoteRequests.h"

#include <QFile>
#include <QTemporaryDir>

using namespace kest::qtquick;

namespace {

struct Variables
{
    QList<QByteArray> names;

    Variables(const QList<std::pair<QByteArray, QByteArray>> &values)
    {
        for (const auto &[name, value] : values) {
            names.append("KEST_MEDIA_SMOKE_" + name);
            qputenv(names.last(), value);
        }
    }
    ~Variables()
    {
        for (const QByteArray &name : names)
            qunsetenv(name);
    }
};

} // namespace

struct DemoEvent : kest::test::Event
{
    QTemporaryDir folder;

    QByteArray file(const QString &name) const
    {
        QFile media(folder.filePath(name));
        media.open(QIODevice::WriteOnly);
        return media.fileName().toLocal8Bit();
    }
};

TEST_F(DemoEvent, ReplacesWhateverRanBefore)
{
    queue(sing("Yesterday"), {"Old Song"});
    state.transport->nextPerformance();
    prepareUiSmokeFixture(state);

    const QStringList names = mediaSmokeDemoSingerNames().first(3);
    EXPECT_EQ(singers(), names);
    EXPECT_EQ(queued(), (QStringList{"Northern Lights", "Open Road", "Last Call", "Northern Lights"}));
    EXPECT_EQ(loaded(), "");
    EXPECT_EQ(state.rotation->singerState(kest_core_singer_id(core, 2)), "Away");
    EXPECT_EQ(state.music->fillerMode(), "between");
    EXPECT_EQ(state.playlists->fillerTracks().size(), 3);
    for (const QString &track : state.playlists->fillerTracks())
        EXPECT_GT(QFileInfo(track).size(), 10000) << track.toStdString();
    EXPECT_EQ(status(), "Qt Quick UI smoke fixture ready");
}

TEST_F(DemoEvent, ItsRequestWaitsUntilTheOperatorAnswers)
{
    RemoteRequests &requests = *state.remoteRequests;
    const auto shown = [&] {
        state.refreshPublishedState();
        QStringList rows;
        for (const QVariant &row : requests.remoteQueueRequestRows())
            rows.append(row.toMap()["title"].toString() + ": " + row.toMap()["state"].toString());
        return rows;
    };
    prepareUiSmokeFixture(state);
    prepareUiSmokeFixture(state);
    EXPECT_EQ(shown(), QStringList{"Demo Request: pending"});
    requests.denyRemoteQueueRequest(0);
    EXPECT_EQ(shown(), QStringList{"Demo Request: denied"});
    requests.removeRemoteQueueRequest(0);
    EXPECT_EQ(shown(), QStringList{});
}

TEST_F(DemoEvent, LeavesANormalNightAlone)
{
    sing("Guest");
    const QByteArray root = qgetenv("KEST_UI_SMOKE_DATA_ROOT");
    qunsetenv("KEST_UI_SMOKE_DATA_ROOT");
    prepareUiSmokeFixture(state);
    qputenv("KEST_UI_SMOKE_DATA_ROOT", root);
    EXPECT_EQ(singers(), QStringList{"Guest"});
}

TEST_F(DemoEvent, SingersTakeTurnsWithTheUsersOwnMedia)
{
    const Variables variables({{"AUDIO", file("One.Two.MP3")},
                               {"SECONDARY_AUDIO", file("Other.mp3")},
                               {"ROTATION_COUNT", "5"},
                               {"SINGER_COUNT", "2"}});
    prepareUiSmokeFixture(state);
    EXPECT_EQ(queued(kest_core_singer_id(core, 0)), (QStringList{"One.Two", "Other", "One.Two"}));
    EXPECT_EQ(queued(kest_core_singer_id(core, 1)), (QStringList{"One.Two", "Other"}));
}

TEST_F(DemoEvent, NamesAsManySingersAsAskedFor)
{
    const struct
    {
        QByteArray count, name;
        int singers;
        const char *last;
    } cases[] = {
        {"", "Zoe", 1, "Zoe"},           {"60", "Zoe", 60, "Hollywood Singer 60"},
        {"-4", "Zoe", 1, "Maya Brooks"}, {"150", "", 100, "Hollywood Singer 100"},
        {"many", "", 1, "Maya Brooks"},
    };
    for (const auto &c : cases) {
        const Variables variables({{"SINGER_COUNT", c.count}, {"SINGER", c.name}});
        const QStringList names = mediaSmokeFixture("").singerNames;
        EXPECT_EQ(names.size(), c.singers) << c.count.constData();
        EXPECT_EQ(names.last(), c.last);
        EXPECT_EQ(QSet<QString>(names.begin(), names.end()).size(), names.size());
    }
}
