#pragma once
#include "selftest/playback/DeckWatch.h"

#include <QElapsedTimer>
#include <QJsonObject>
#include <QTimer>

#include <chrono>

namespace kest::qtquick {

/// Opening the window and reading the event hold the program up, and would be taken for stumbling lyrics. False when
/// the program was quit meanwhile.
bool waitForStartToSettle(KestQtQuickApp &app);

/// What both playback self-tests are: a clock, a tick that watches the decks, checks by name, and one report.
/// A run belongs to the operator state and ends the program.
class PlaybackRun : public QObject
{
protected:
    PlaybackRun(KestQtQuickApp &app, const QString &reportPath);

    void startTicking(std::chrono::milliseconds interval);
    virtual void tick() = 0;
    qint64 elapsed() const { return m_clock.elapsed(); }

    /// Moves the lyrics through their whole range; `changes` counts the moves.
    void sweepLyricsSync(int &changes);
    /// Checks whose names begin with `ignored` do not count.
    QStringList failedChecks(const QString &ignored = {}) const;
    /// What every report says of time and trace.
    QJsonObject stamped(QJsonObject report) const;
    /// What the decks decoded, and what went wrong on the way to the room.
    void addDeckCounts(QJsonObject &report) const;
    /// A verdict that cannot be written down is a failure.
    void endRun(QJsonObject report, const QStringList &failures);

    KestQtQuickOperatorState &m_show;
    const QString m_reportPath;
    DeckWatch m_decks;
    QJsonObject m_checks;

private:
    KestQtQuickApp &m_app;
    QElapsedTimer m_clock;
    QTimer m_timer;
};

} // namespace kest::qtquick
