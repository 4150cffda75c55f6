#include "core/src/operations/answers.h"

#include "core/src/show/operator_history.h"
#include "core/src/show/show_state.h"
#include "core/src/support/json_text.h"

#include <gtest/gtest.h>

using namespace kest::core;

namespace {

TEST(JsonText, EscapesWhatJsonForbidsAndNothingElse)
{
    EXPECT_EQ(escapeJson("\b\t\n\f\r\"\\"), R"(\b\t\n\f\r\"\\)");
    EXPECT_EQ(escapeJson("\x01\x0b\x1f\x7f/"), "\\u0001\\u000b\\u001f\x7f/");
    EXPECT_EQ(escapeJson("Привет \xff"), "Привет \xff");
}

TEST(JsonText, NumbersHaveSixDigitsAndAPoint)
{
    const std::pair<double, const char *> cases[] = {
        {0.85, "0.85"}, {1.0, "1"}, {0.1234567, "0.123457"}, {1718000000.25, "1.718e+09"}, {0.00001, "1e-05"}};
    for (const auto &[number, text] : cases) {
        std::string json;
        appendJson(json, number);
        EXPECT_EQ(json, text);
    }
}

TEST(Answers, HaveTheirFixedForm)
{
    EXPECT_EQ(okResult(true, "Queue cleared").responseJson,
              R"({"status":"ok","changed":true,"message":"Queue cleared"})");
    EXPECT_EQ(okResult(false, "").responseJson, R"({"status":"ok","changed":false})");
    EXPECT_EQ(okResultWithValue("queueId", 41, "Song queued").responseJson,
              R"({"status":"ok","queueId":41,"message":"Song queued"})");
    EXPECT_EQ(errorResult(404, "").responseJson, R"({"status":"error","message":""})");
}

TEST(Answers, TheStateNamesEverythingThatMatters)
{
    ShowState state;
    EXPECT_EQ(stateSnapshot(state, nullptr).responseJson,
              R"({"status":"ok","playback":{"status":"stopped","musicVolume":0.85},"library":{"songCount":0},)"
              R"("singers":[],"queue":[],"current":null,"history":[],)"
              R"("truncated":{"singers":false,"queue":false,"history":false}})");

    const std::int32_t song = state.addSong({0, "/m/a.mp3", "A", "B", "mp3", "/m/a.cdg", "SC"});
    const std::int32_t ann = state.addSinger("Ann");
    state.restoreCurrent(song, ann);
    state.restoreHistoryEntry(song, ann, "", 0.5);
    state.play();
    const std::string songJson =
        R"({"id":1,"path":"/m/a.mp3","title":"A","artist":"B","format":"mp3","karaokeProvider":"SC","cdgPath":"/m/a.cdg"})";
    const OperatorHistory history;
    EXPECT_EQ(stateSnapshot(state, &history).responseJson,
              R"({"status":"ok","playback":{"status":"playing","musicVolume":0.85},"library":{"songCount":1},)"
              R"("singers":[{"id":1,"name":"Ann"}],"queue":[],)"
              R"("current":{"id":1,"singerId":1,"singer":"Ann","song":)" +
                  songJson + R"(},"history":[{"id":1,"singerId":1,"singer":"Ann","playedAt":0.5,"song":)" + songJson +
                  R"(}],"truncated":{"singers":false,"queue":false,"history":false},)"
                  R"("operatorHistory":{"undoCount":0,"redoCount":0,"transactionOpen":false,"deltaBytes":0,)"
                  R"("residentBytes":0}})");
}

TEST(Answers, LongListsAreCut)
{
    ShowState state;
    for (int i = 1; i <= 1000; ++i)
        state.addSinger("S" + std::to_string(i));
    const std::string full = stateSnapshot(state, nullptr).responseJson;
    EXPECT_NE(full.find(R"("truncated":{"singers":false)"), std::string::npos);
    state.addSinger("S1001");
    const std::string cut = stateSnapshot(state, nullptr).responseJson;
    EXPECT_NE(cut.find(R"("truncated":{"singers":true)"), std::string::npos);
    EXPECT_NE(cut.find("S1000"), std::string::npos);
    EXPECT_EQ(cut.find("S1001"), std::string::npos);
}

} // namespace
