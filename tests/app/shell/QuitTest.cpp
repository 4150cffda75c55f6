#include "base/KestMediaWorkQueue.h"
#include "recovery/EventRecoveryDocument.h"
#include "shell/KestQtQuickApp.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QSemaphore>
#include <QThread>

using namespace kest::qtquick;

namespace {

void quitWhileAJobHangs()
{
    QSemaphore started;
    KestQtQuickApp program;
    const auto hang = [&]() -> QVariantMap {
        started.release();
        QThread::sleep(60);
        return {};
    };
    program.operatorState().workQueue->submit(hang, [](const QVariantMap &) {}, KestMediaWorkQueue::Playback);
    started.acquire();
    program.end(7);
}

} // namespace

TEST(QuitDeathTest, AJobThatHangsKeepsNeitherTheProgramNorTheEvent)
{
    EXPECT_EXIT(quitWhileAJobHangs(), testing::ExitedWithCode(7), "");
    const EventRecoveryPaths paths = eventRecoveryPaths();
    EXPECT_TRUE(QFile::exists(paths.recoveryFile));
    EXPECT_FALSE(QFile::exists(paths.recoveryFile + ".lock"));
}
