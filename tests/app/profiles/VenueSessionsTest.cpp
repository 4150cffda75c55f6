#include "profiles/VenueSessions.h"
#include "TestFiles.h"

#include <QJsonDocument>

#include <gtest/gtest.h>

using namespace kest::qtquick;
using namespace kest::test;

TEST(VenueSessions, SharedRepositoryGathersTheNights)
{
    const QJsonObject stored = json(R"({"singers":[{"id":1,"name":"Ann"},{"id":2,"name":"Bo"}],
        "history":[{"singer":"Ann","songId":3,"path":"/a","playedAt":1.5}],
        "queue":[{"singerId":1,"songId":3}],"removedSingerQueues":{"cy":{"name":"Cy"}},"current":{"songId":3}})");
    const QJsonObject tonight = json(R"({"singers":[{"id":1,"name":" ANN "},{"id":2,"name":"Dee"}],
        "history":[{"singer":"ann","songId":3,"path":"/a","playedAt":1.5},{"singer":"Dee","songId":4,"path":"/b","playedAt":2}],
        "queue":[],"current":{},"removedSingerQueues":{"bo":{"name":"Bo"}}})");
    const QJsonObject merged = mergeVenueSession(stored, tonight);
    EXPECT_EQ(merged["singers"].toArray(),
              json(R"({"a":[{"id":1,"name":"Ann"},{"id":2,"name":"Dee"}]})")["a"].toArray());
    EXPECT_EQ(merged["history"].toArray().size(), 2);
    EXPECT_TRUE(merged["queue"].toArray().isEmpty());
    EXPECT_EQ(merged["current"], QJsonObject()) << "who sang has left the stage";
    EXPECT_EQ(merged["removedSingerQueues"], tonight["removedSingerQueues"]);

    const QJsonObject joined =
        mergeVenueSession(stored, json(R"({"singers":[],"history":[],"queue":[],"current":{}})"));
    EXPECT_EQ(joined["queue"], stored["queue"]) << "a place without a night has none to give";
    EXPECT_EQ(joined["current"], stored["current"]);
}

TEST(VenueSessions, WriterFollowsAHistoryThatGrowsOrIsAnother)
{
    EventSessionWriter writer;
    for (const QStringList &sung : {QStringList{"A"}, {"A", "B", "C"}, {"A", "X", "C"}, {"A"}, {}}) {
        const std::unique_ptr<kest_core, void (*)(kest_core *)> core(kest_core_create(), kest_core_destroy);
        double time = 1e9;
        for (const QString &title : sung)
            kest_core_restore_history_entry_with_song(core.get(), "/a.mp3", title.toUtf8(), "Band", 1, "Ann", ++time);
        QStringList written;
        const QJsonArray history = writer.sessionJson(EventReader(core.get())).value("history").toArray();
        for (const QJsonValue &performance : history)
            written.append(performance["title"].toString());
        EXPECT_EQ(written, sung);
    }
}

TEST(VenueSessions, EditedSessionReplacesTheStoredOne)
{
    const QJsonObject stored = json(R"({"singers":[{"id":1,"name":"Bo"}],"queue":[{"singerId":1,"songId":3}]})");
    QJsonObject own{{"id", "own"}}, repositories{{"bar", stored}}, edited = stored;
    storeVenueSession(own, stored, repositories);
    EXPECT_EQ(own.keys(), (QStringList{"id", "repository"}));
    edited["removedSingerQueues"] = json(R"({"bo":{"name":"Bo","queue":[{"songId":4}]}})");

    QJsonArray profiles{QJsonObject{
        {"id", "p"}, {"venues", QJsonArray{7, own, json(R"({"id":"shared","sharedRepositoryId":"bar"})")}}}};
    for (const char *venue : {"", "gone", "own", "shared"}) {
        const bool isThere = storeProfileVenueSession(profiles, "p", venue, edited, repositories);
        EXPECT_EQ(venueSessionDocument(findVenue(profiles, "p", venue), repositories),
                  isThere ? edited : QJsonObject());
    }
    EXPECT_EQ(repositories, (QJsonObject{{"bar", edited}}));
}
