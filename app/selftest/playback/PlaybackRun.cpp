#include "selftest/playback/PlaybackRun.h"

#include "base/SessionTrace.h"
#include "playback/LyricsDisplay.h"
#include "selftest/SelfTestSupport.h"
#include "shell/KestQtQuickApp.h"

#include <QJsonArray>
#include <QWindow>

namespace kest::qtquick {

bool waitForStartToSettle(KestQtQuickApp &app)
{
    const KestQtQuickOperatorState &show = app.operatorState();
    const auto settled = [&] {
        const auto *window = qobject_cast<QWindow *>(app.operatorWindow());
        return show.shuttingDown || (window && window->isActive() && !show.isBusy());
    };
    waitUntil(settled, windowPatience);
    return !show.shuttingDown;
}

PlaybackRun::PlaybackRun(KestQtQuickApp &app, const QString &reportPath)
    : QObject(&app.operatorState())
    , m_show(app.operatorState())
    , m_reportPath(reportPath)
    , m_decks(app)
    , m_app(app)
{
    m_clock.start();
    connect(&m_timer, &QTimer::timeout, this, [this] {
        if (!m_show.shuttingDown)
            tick();
    });
}

void PlaybackRun::startTicking(std::chrono::milliseconds interval)
{
    m_timer.start(interval);
}

void PlaybackRun::sweepLyricsSync(int &changes)
{
    for (int offset = -5000; offset <= 5000; offset += 500, ++changes)
        m_show.lyrics->setLyricsSyncMilliseconds(offset);
}

QStringList PlaybackRun::failedChecks(const QString &ignored) const
{
    QStringList failed;
    for (auto check = m_checks.begin(); check != m_checks.end(); ++check) {
        if (!check->toBool() && (ignored.isEmpty() || !check.key().startsWith(ignored)))
            failed.append(check.key());
    }
    return failed;
}

QJsonObject PlaybackRun::stamped(QJsonObject report) const
{
    report["elapsedMs"] = elapsed();
    report["sessionLog"] = sessionTracePath();
    return report;
}

void PlaybackRun::addDeckCounts(QJsonObject &report) const
{
    report["mainBuffers"] = m_decks.buffers(WatchedDeck::Karaoke);
    report["fillerABuffers"] = m_decks.buffers(WatchedDeck::MusicA);
    report["fillerBBuffers"] = m_decks.buffers(WatchedDeck::MusicB);
    report["audioRouteErrors"] = QJsonArray::fromStringList(m_decks.audioRouteErrors());
}

void PlaybackRun::endRun(QJsonObject report, const QStringList &failures)
{
    m_timer.stop();
    const bool passed = failures.isEmpty();
    if (!passed)
        qCritical().noquote() << "Failed checks:" << failures.join(u", "_s);
    report["ok"] = passed;
    report["checks"] = m_checks;
    const bool written = writeJsonReportFile(m_reportPath, report);
    if (!written)
        qCritical("The playback self-test could not write %s", qPrintable(m_reportPath));
    m_app.finishStartupSelfTest(passed && written ? 0 : selfTestFailed);
}

} // namespace kest::qtquick
