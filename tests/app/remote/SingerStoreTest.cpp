// The singers' logins: the file, and what the rotation puts into it and takes from it.
#include "EventFixture.h"

#include "platform/DamagedFiles.h"
#include "platform/DataLocations.h"
#include "profiles/DjVenues.h"
#include "remote/RemoteSingerRules.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "rotation/QueueActivation.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>

using namespace kest::qtquick;

namespace {

const KestRemoteSingerScope bar{"dj", "DJ", "bar", "Main Bar"};
const KestRemoteSingerScope pub{"dj", "DJ", "pub", "Pub"};

struct Store : kest::test::Event
{
    const QString path = remoteSingerStorePath();
    const KestRemoteSingerStore store{path};

    QByteArray bytes() const { return readWholeFile(path, 1 << 22).bytes; }
    KestRemoteSingerScope here() const { return state.remoteSingers->remoteSingerScope(); }
};

} // namespace

TEST(RemoteSingerRules, PinsAreSixAsciiDigits)
{
    EXPECT_TRUE(isValidRemoteSingerCode("012345"));
    for (const char *code : {"", "12345", "1234567", "123 456", "123456\n", "١٢٣٤٥٦"})
        EXPECT_FALSE(isValidRemoteSingerCode(code)) << code;
}

TEST(RemoteSingerRules, TagsAreFewShortAndDistinct)
{
    EXPECT_EQ(parseRemoteSingerTags("a,  B ,, b,\x01,c  d"), (QStringList{"a", "B", "c d"}));
    EXPECT_EQ(parseRemoteSingerTags("a,b,c,d,e,f,g,h,i,j,k,l,m,n").join(""), "abcdefghijkl");
    EXPECT_EQ(parseRemoteSingerTags(QString(31, u'x') + " tail"), QStringList{QString(31, u'x')});
}

TEST_F(Store, FirstRecordOfANameStays)
{
    EXPECT_FALSE(store.ensureRemoteSinger(bar, " \x01 ", "", "dj", 0));
    EXPECT_FALSE(QFile::exists(path));
    ASSERT_TRUE(store.ensureRemoteSinger(bar, " Ann   Lee ", "", "dj", 4));
    const QByteArray first = bytes();
    EXPECT_TRUE(store.ensureRemoteSinger(bar, "ANN LEE", "123456", "remote", 0));
    EXPECT_EQ(bytes(), first);
    EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther));

    const QString now = QJsonDocument::fromJson(first)["updatedAt"].toString();
    EXPECT_EQ(QJsonDocument::fromJson(first), QJsonDocument::fromJson(QString(R"({
        "schema": "kest-remote-singers-v1", "updatedAt": "%1",
        "profiles": {"dj": {"name": "DJ", "venues": {"bar": {"name": "Main Bar", "singers": {"ann lee": {
            "name": "Ann Lee", "code": "", "createdAt": "%1", "updatedAt": "%1", "source": "dj",
            "venueRegular": false, "tags": [], "liveSingerId": 4}}}}}}})")
                                                                          .arg(now)
                                                                          .toUtf8()));
}

TEST_F(Store, ChangesStayInTheirVenue)
{
    ASSERT_TRUE(store.ensureRemoteSingers(bar, {{"Bo", "", "dj"}, {"Ann", "", "dj"}}).all);
    EXPECT_FALSE(store.updateSingerCode(pub, "ann", "111111"));
    ASSERT_TRUE(store.ensureRemoteSinger(pub, "Ann", "222222", "remote", 0));
    EXPECT_TRUE(store.updateSingerCode(bar, "ann", "111111") && store.updateSingerTags(bar, "ann", "rock,duets"));

    const auto rows = scopeSingerRows(scopeSingers(store.readRemoteSingerDocument(), bar), {"bo"});
    ASSERT_EQ(rows.size(), 2);
    const QVariantMap ann = rows[0].shown, bo = rows[1].shown;
    EXPECT_EQ(ann["tagText"], "rock, duets");
    EXPECT_TRUE(ann["hasCode"].toBool() && !ann["inRotation"].toBool());
    EXPECT_TRUE(!bo["hasCode"].toBool() && bo["inRotation"].toBool());

    EXPECT_TRUE(store.removeSinger(bar, "ann"));
    EXPECT_FALSE(store.removeSinger(bar, "ann"));
    EXPECT_EQ(store.venueRecord(bar)["singers"].toObject().keys(), QStringList{"bo"});
    EXPECT_TRUE(matchesRemoteSingerCode(store.singerRecord(pub, "ANN"), "222222"));
}

TEST_F(Store, FileThatIsNotUnderstoodIsKeptAndTheNightGoesOn)
{
    const QByteArray files[] = {R"({"profiles": {"default": )", "[]", R"({"profiles": ["mine"]})",
                                "{" + QByteArray(4 << 20, ' ') + "}"};
    for (const QByteArray &file : files) {
        ASSERT_TRUE(replaceWholeFile(path, file));
        takeDamagedFiles();
        sing(QString::number(file.size()));
        EXPECT_TRUE(state.remoteSingers->registerRotationSingersForRemote());
        EXPECT_EQ(scopeSingers(store.readRemoteSingerDocument(), here()).size(), singers().size());
        const QString kept = takeDamagedFiles().value(0).keptAs;
        EXPECT_TRUE(readWholeFile(kept, 1 << 23).bytes == file) << file.left(30).toStdString();
    }
    EXPECT_EQ(singers().size(), 4);
}

TEST_F(Store, NeverGrowsBeyondWhatItCanRead)
{
    const auto crowd = [](int count) {
        QList<NewRemoteSinger> people;
        for (int i = 0; i < count; ++i)
            people.append({QString("Singer %1").arg(i, 4, 10, QChar('0')), "", "dj"});
        return people;
    };
    EXPECT_TRUE(store.ensureRemoteSingers(bar, crowd(9000)).all);
    EXPECT_FALSE(store.ensureRemoteSingers(bar, crowd(30'000)).all);
    EXPECT_EQ(store.venueRecord(bar)["singers"].toObject().size(), 9000);
}

TEST_F(Store, NewcomersKeepToTheirPart)
{
    const auto people = [](const QString &source, int count) {
        QList<NewRemoteSinger> crowd;
        for (int i = 0; i < count; ++i)
            crowd.append({source + QString::number(i).rightJustified(150, QChar(u'歌')), "", source});
        return crowd;
    };
    ASSERT_TRUE(store.ensureRemoteSingers(bar, people("dj", 1000)).all) << "they do not count";
    for (const char *name : {"First", "Asked", "Known"})
        ASSERT_TRUE(store.ensureRemoteSinger(pub, name, "123456", "remote", 0));
    ASSERT_TRUE(store.ensureRemoteSinger(pub, "Known", "", "dj", 0));
    const QList<NewRemoteSinger> claims = people("remote", 1200);
    ASSERT_TRUE(store.ensureRemoteSingers(bar, claims.first(700)).all);
    EXPECT_FALSE(store.singerRecord(pub, "First").isEmpty());
    for (int i = 700; i < 1200; i += 50)
        ASSERT_TRUE(store.ensureRemoteSingers(bar, claims.sliced(i, 50), {"asked"}).all);
    EXPECT_TRUE(store.singerRecord(pub, "First").isEmpty());
    EXPECT_FALSE(store.singerRecord(pub, "Asked").isEmpty());
    EXPECT_FALSE(store.singerRecord(pub, "Known").isEmpty());
    EXPECT_LT(bytes().size(), 4 << 20);
}

TEST_F(Store, RotationIsRegisteredOnceAndInEveryVenue)
{
    sing("Ann");
    sing(QString(159, u'x') + "🎤");      // its key ends in half a character
    kest_core_add_singer(core, "\u00a0"); // has no key, and must not stop the others
    const int restored = kest_core_add_singer(core, "Bo");
    state.refreshPublishedState();
    EXPECT_EQ(store.venueRecord(here())["name"], "Default Venue");
    EXPECT_FALSE(store.singerRecord(here(), "Ann").contains("liveSingerId"));
    EXPECT_EQ(store.singerRecord(here(), "Bo")["liveSingerId"], restored);

    const QByteArray marked = bytes() + "\n\n"; // a write would lose them
    ASSERT_TRUE(replaceWholeFile(path, marked));
    state.rotation->moveSinger(0, 1);
    EXPECT_EQ(bytes(), marked);

    state.venues->settings = {"bar", "Main Bar", {}};
    state.refreshPublishedState();
    EXPECT_EQ(store.venueRecord({"default", "", "bar", ""})["singers"].toObject().size(), 3);
}

TEST_F(Store, EveryRowKnowsTheRegularsOfThisVenue)
{
    const int ann = sing("Ann");
    queue(ann, {"one", "two"});
    kest_core_restore_history_entry(core, song("old"), ann, "ANN", 1);
    state.activation->activateQueueEntry(0);
    const auto flags = [&] {
        state.refreshPublishedState();
        QList<bool> regular;
        for (const QVariantList &rows : {state.rotation->singerRows(), state.queue->queueRows(),
                                         state.queue->selectedSingerQueueRows(), state.history->historyRows()})
            regular.append(rows.value(0).toMap()["venueRegular"].toBool());
        return regular;
    };
    EXPECT_EQ(flags(), QList<bool>(4, false));
    ASSERT_TRUE(store.updateSingerVenueRegular(here(), "ann", true));
    EXPECT_TRUE(state.remoteSingers->remoteSingerIsVenueRegular(" aNN"));
    EXPECT_EQ(flags(), QList<bool>(4, true));
    state.venues->settings.selectedVenueId = "elsewhere";
    EXPECT_EQ(flags(), QList<bool>(4, false));
}

TEST_F(Store, SingerWithoutAPinCannotLogIn)
{
    const RemoteSingers &logins = *state.remoteSingers;
    sing("Ann");
    ASSERT_TRUE(store.ensureRemoteSinger(here(), "Bo", "012345", "remote", 0));
    EXPECT_FALSE(logins.remoteSingerCodeValid("Ann", ""));
    EXPECT_FALSE(logins.remoteSingerCodeValid("Ann", "012345"));
    EXPECT_TRUE(logins.remoteSingerCodeValid("BO", "012345"));
    EXPECT_TRUE(logins.isKnownSingerName({}, "ann"));
    EXPECT_TRUE(logins.isKnownSingerName(store.readRemoteSingerDocument(), "bo"));
    EXPECT_FALSE(logins.isKnownSingerName(store.readRemoteSingerDocument(), "Cid"));
}

TEST_F(Store, PinIsNeverWrittenDownButAWrittenOneCounts)
{
    const RemoteSingers &logins = *state.remoteSingers;
    const auto isShown = [&](const char *pin) {
        state.remoteSingers->reloadRecords();
        const QByteArray rows = QJsonDocument::fromVariant(logins.remoteSingerRows()).toJson();
        return (bytes() + rows).contains('"' + QByteArray(pin) + '"');
    };
    ASSERT_TRUE(store.ensureRemoteSinger(here(), "Bo", "111111", "remote", 0));
    EXPECT_FALSE(isShown("111111"));
    EXPECT_FALSE(logins.remoteSingerCodeValid("Bo", "111112"));

    ASSERT_TRUE(store.updateSinger(here(), "bo", [](QJsonObject &record) { record["code"] = "222222"; }));
    EXPECT_TRUE(logins.remoteSingerCodeValid("Bo", "222222"));
    EXPECT_FALSE(logins.remoteSingerCodeValid("Bo", "111111"));

    ASSERT_TRUE(store.updateSingerCode(here(), "bo", "333333"));
    EXPECT_FALSE(isShown("222222") || isShown("333333"));
    EXPECT_TRUE(logins.remoteSingerCodeValid("Bo", "333333"));
    EXPECT_FALSE(logins.remoteSingerCodeValid("Bo", "222222"));
}
