#include "selftest/SelfTestSupport.h"

#include "base/Literals.h"
#include "operator/KestQtQuickOperatorState.h"
#include "platform/SafeFiles.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QGuiApplication>
#include <QJsonDocument>
#include <QQuickWindow>
#include <QThread>

namespace kest::qtquick {

bool waitUntil(const std::function<bool()> &condition, std::chrono::milliseconds patience)
{
    const QDeadlineTimer deadline(patience);
    while (!condition()) {
        if (deadline.hasExpired())
            return false;
        QThread::sleep(2ms);
        QCoreApplication::processEvents(QEventLoop::AllEvents, QDeadlineTimer(20ms));
    }
    return true;
}

bool waitForOperatorIdle(const KestQtQuickOperatorState &show)
{
    return waitUntil([&] { return !show.isBusy(); }, 10s);
}

bool waitForRotationCounts(const KestQtQuickOperatorState &show, int singers, int queue)
{
    const auto reached = [&] {
        return !show.isBusy() && show.rotation->singerRows().size() >= singers &&
               show.queue->queueRows().size() >= queue;
    };
    QCoreApplication::processEvents();
    return waitUntil(reached, 10s);
}

void recordCheck(SelfTestCheck &check, bool passed, const QString &name)
{
    check.passed &= passed;
    if (!passed)
        check.failures.append(name);
}

bool writeJsonReportFile(const QString &path, const QJsonObject &object)
{
    return replaceWholeFile(path, QJsonDocument(object).toJson(QJsonDocument::Indented));
}

QJsonObject readJsonReportFile(const QString &path)
{
    return QJsonDocument::fromJson(readWholeFile(path, 64 << 20).bytes).object();
}

void clearOutput(const QString &path)
{
    if (path.isEmpty())
        return;
    QFile::remove(path);
    QDir().mkpath(QFileInfo(path).absolutePath());
}

QQuickWindow *windowTitled(const QString &title)
{
    const QWindowList windows = QGuiApplication::allWindows();
    const auto found = std::ranges::find(windows, title, &QWindow::title);
    return found == windows.end() ? nullptr : qobject_cast<QQuickWindow *>(*found);
}

} // namespace kest::qtquick
