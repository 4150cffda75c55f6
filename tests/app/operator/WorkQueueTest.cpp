#include "base/KestMediaWorkQueue.h"

#include <gtest/gtest.h>

#include <QSemaphore>
#include <QTest>

using namespace kest::qtquick;

namespace {

const QVariantMap cancelledResult{{"cancelled", true}};

struct WorkQueue : testing::Test
{
    KestMediaWorkQueue queue;
    QList<QVariantMap> results;
    QSemaphore gate;

    KestMediaWorkQueue::Work waits()
    {
        return [this] {
            gate.acquire();
            return QVariantMap{{"ran", true}};
        };
    }
    KestMediaWorkQueue::Completion keep()
    {
        return [this](const QVariantMap &result) { results.append(result); };
    }
    bool waitFor(int count)
    {
        return QTest::qWaitFor([&] { return results.size() >= count; }, 5000);
    }
};

} // namespace

TEST_F(WorkQueue, FullLaneRefusesWithoutCallingBackAtOnce)
{
    for (int i = 0; i < 6; ++i)
        queue.submit(waits(), keep(), KestMediaWorkQueue::Playback);
    EXPECT_TRUE(results.isEmpty());
    ASSERT_TRUE(waitFor(1));
    EXPECT_EQ(results.first().value("error").toString(), "Media work queue is full");
    gate.release(5);
    ASSERT_TRUE(waitFor(6));
}

TEST_F(WorkQueue, CancelledJobGivesItsPlaceToTheNext)
{
    const auto cancel = std::make_shared<std::atomic_bool>(false);
    queue.submit(waits(), keep(), KestMediaWorkQueue::Playback);
    for (int i = 0; i < 4; ++i)
        queue.submit(waits(), keep(), KestMediaWorkQueue::Playback, cancel);
    *cancel = true;
    queue.submit(waits(), keep(), KestMediaWorkQueue::Playback);
    ASSERT_TRUE(waitFor(4));
    EXPECT_EQ(results, QList<QVariantMap>(4, cancelledResult));
    gate.release(2);
    ASSERT_TRUE(waitFor(6));
    EXPECT_EQ(results.last(), (QVariantMap{{"ran", true}}));
}

TEST_F(WorkQueue, ExceptionBecomesAnError)
{
    queue.submit([]() -> QVariantMap { throw std::runtime_error("disk gone"); }, keep());
    queue.submit([]() -> QVariantMap { throw 1; }, keep());
    ASSERT_TRUE(waitFor(2));
    QStringList errors{results[0].value("error").toString(), results[1].value("error").toString()};
    errors.sort();
    EXPECT_EQ(errors, (QStringList{"Media check failed", "disk gone"}));
}

TEST_F(WorkQueue, ShutdownDeliversNothingMore)
{
    queue.submit(waits(), keep());
    queue.shutdown();
    gate.release(1);
    queue.waitForDone();
    QCoreApplication::processEvents();
    EXPECT_TRUE(results.isEmpty());
}
