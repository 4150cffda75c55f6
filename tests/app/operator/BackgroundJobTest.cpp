#include "EventFixture.h"
#include "SongFolder.h"
#include "base/Feature.h"
#include "library/MediaFolders.h"

#include <QSemaphore>
#include <QTest>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct Worker : Feature
{
    using Feature::Feature;
    using Feature::inBackground;
};

struct BackgroundJobTest : Event
{
    ~BackgroundJobTest() override
    {
        openGate();
        std::erase(state.made, &worker);
    }

    bool idle()
    {
        return QTest::qWaitFor([&] { return state.mediaWorkInFlight == 0; }, 20000);
    }

    /// Until the gate opens, the general lane takes no other job.
    void fillLane()
    {
        for (int i = 0; i < 100; ++i)
            state.workQueue->submit([gate = gate] { return gate->acquire(), QVariantMap(); },
                                    [](const QVariantMap &) {});
    }
    void openGate() { gate->release(1000); }

    template <typename Work>
    void ask(Work work)
    {
        worker.inBackground<QString>(
            latest, work, [this](const QString &result) { heard.append(result); },
            [this](const QString &why) { heard.append("failed: " + why); });
    }

    Worker worker{state, state};
    LatestJob latest;
    QStringList heard;
    std::shared_ptr<QSemaphore> gate = std::make_shared<QSemaphore>();
};

} // namespace

TEST_F(BackgroundJobTest, AFullLaneDoesNotMakeTheMediaFolderUnavailable)
{
    const SongFolder folder({"A - One.mp3"});
    MediaFolders &folders = *state.mediaFolders;
    folders.settings.mediaFolder = folder.path();
    folders.refreshMediaLocationState();
    ASSERT_TRUE(QTest::qWaitFor([&] { return folders.mediaFolderAvailable(); }, 20000));
    ASSERT_TRUE(idle());

    fillLane();
    folders.refreshMediaLocationState();
    ASSERT_TRUE(idle());
    EXPECT_TRUE(folders.mediaFolderAvailable());
    EXPECT_EQ(folders.mediaFolderAttentionText(), "");

    openGate();
    folders.settings.mediaFolder = folder.filePath("gone");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return folders.refreshMediaLocationState(), !folders.mediaFolderAvailable(); }, 20000))
        << "it looks again after a refusal";
}

TEST_F(BackgroundJobTest, ARefusalOrAnExceptionIsNoResult)
{
    ask([]() -> QString { throw std::runtime_error("broken"); });
    ASSERT_TRUE(idle());
    fillLane();
    ask([] { return QString("result"); });
    EXPECT_TRUE(latest.isRunning()) << "the answer never comes within the call";
    ASSERT_TRUE(idle());
    EXPECT_EQ(heard, QStringList({"failed: broken", "failed: Media work queue is full"}));
    EXPECT_FALSE(latest.isRunning());
}

TEST_F(BackgroundJobTest, OnlyTheLatestJobIsHeard)
{
    const auto started = std::make_shared<std::atomic_bool>(false);
    ask([started](const std::atomic_bool &cancelled) {
        *started = true;
        while (!cancelled)
            QThread::yieldCurrentThread();
        return QString("replaced while it ran");
    });
    ASSERT_TRUE(QTest::qWaitFor([&] { return started->load(); }, 20000));
    ask([]() -> QString { throw std::runtime_error("replaced"); });
    ask([] { return QString("latest"); });
    ASSERT_TRUE(idle());
    ask([] { return QString("cancelled"); });
    latest.cancel();
    EXPECT_FALSE(latest.isRunning());
    ASSERT_TRUE(idle());
    EXPECT_EQ(heard, QStringList{"latest"});
}
