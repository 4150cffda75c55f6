#include "EventFixture.h"
#include "rotation/DuplicateGuard.h"
#include "updates/UpdateReadiness.h"

#include <QTest>

using namespace kest::qtquick;
using kest::test::Event;

TEST_F(Event, UpdateWaitsUntilTheEventIsOursAndAtRest)
{
    const auto becomesReady = [&] {
        return QTest::qWaitFor([&] { return updateReadinessBlockReason(state).isEmpty(); });
    };
    const int ann = sing("Ann");
    queue(ann, {"Twice"});
    ASSERT_TRUE(becomesReady());
    state.windows->setSafetyMode(true);
    ASSERT_TRUE(state.duplicates->deferDuplicateQueueIfNeeded({{song("Twice")}, ann}));
    EXPECT_EQ(updateReadinessBlockReason(state), "Wait for the session operation to finish before updating");
    state.duplicates->cancelDuplicateQueueAction();
    EXPECT_TRUE(becomesReady());

    EXPECT_EQ(updateReadinessBlockReason(KestQtQuickOperatorState()), "The session writer is unavailable");
    state.beginShutdown();
    EXPECT_EQ(updateReadinessBlockReason(state), "Kest is already closing");
}
