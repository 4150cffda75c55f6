// Controls that are dragged while a hundred singers wait: each change stays small, and the last one counts.
#include "audience/AudienceDisplay.h"
#include "base/Clock.h"
#include "desk/OperatorWindows.h"
#include "music/MusicDecks.h"
#include "playback/LyricsDisplay.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "rotation/SingerRotation.h"
#include "selftest/Scenarios.h"
#include "selftest/SignalCounter.h"
#include "selftest/Workflow.h"
#include "settings/Settings.h"
#include "sound/Equalizer.h"
#include "sound/KeyAndTempo.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QSettings>
#include <QThread>

#include <cmath>
#include <memory>

namespace kest::qtquick {

namespace {

using Show = KestQtQuickOperatorState;
using Signal = void (OperatorSignals::*)();

/// Where the player was sent, as long as it lives.
class SeekRecorder
{
public:
    explicit SeekRecorder(Show &show)
        : m_connection(QObject::connect(&show, &OperatorSignals::seekRequested, &show,
                                        [this](double position) { positions.append(position); }))
    {}
    ~SeekRecorder() { QObject::disconnect(m_connection); }
    SeekRecorder(const SeekRecorder &) = delete;

    QList<double> positions;

private:
    QMetaObject::Connection m_connection;
};

void fillRotation(Show &show)
{
    show.rotation->setSingerRotationInsertMode("last");
    for (auto i = show.rotation->singerRows().size(); i < 100; ++i)
        show.rotation->addSinger(QString("Performance test %1").arg(i));
    show.rotation->setSelectedSingerIndex(99);
    show.windows->showEqualizer();
}

void moveEveryControl(Show &show, bool odd)
{
    show.equalizer->setEqualizerBandGain(5, odd ? 2.0 : -2.0);
    show.equalizer->setFillerDeckEqualizerBandGain(false, 7, odd ? 1.0 : -1.0);
    show.volumes->setMusicVolume(odd ? 0.5 : 0.45);
    show.music->setFillerVolume(odd ? 0.4 : 0.35);
    show.music->setFillerFadeInSeconds(odd ? 2.0 : 2.5);
    show.music->setFillerFadeOutSeconds(odd ? 3.0 : 3.5);
    show.music->setFillerAutoTransitionSeconds(odd ? 6.0 : 6.5);
    show.music->setFillerAutoTransitionEnabled(!odd);
    show.music->setFillerCrossfaderCurve(odd ? "linear" : "equalPower");
    show.keyAndTempo->setPlaybackTempo(odd ? 1.05 : 1.0);
    show.seeking->setJogSeconds(odd ? 11 : 10);
    show.transport->setKaraokeSkipSeconds(odd ? 4 : 3);
    show.volumes->setIntroFadeSeconds(odd ? 3 : 2);
    show.volumes->setOutroFadeSeconds(odd ? 5 : 4);
    show.lyrics->setLyricDisplayScale(odd ? 1.25 : 1.2);
    show.audience->setAudienceMarqueeSpeed(odd ? 72 : 68);
    show.audience->setAudienceTextShadowStrength(odd ? 0.45 : 0.4);
    show.audience->setAudienceTextFieldFontSize(0, odd ? 33.0 : 32.0);
    show.audience->setAudienceProgressBarThickness(odd ? 9 : 8);
}

void dragControls(Show &show, QJsonObject &results)
{
    const SignalCounter everything(show, &OperatorSignals::changed);
    const SignalCounter theme(show, &OperatorSignals::appearanceChanged);
    const SignalCounter singers(show, &OperatorSignals::singerRowsChanged);
    const SignalCounter audience(show, &OperatorSignals::audiencePresentationChanged);
    const SignalCounter controls(show, &OperatorSignals::playbackControlsChanged);
    const Stopwatch clock;
    for (int pass = 0; pass < 30; ++pass)
        moveEveryControl(show, pass % 2 == 1);

    results["controlBatchMs"] = clock.elapsedMilliseconds();
    results["audiencePresentationSignals"] = audience.count();
    results["playbackControlSignals"] = controls.count();
    results["controlIsolation"] = everything.count() == 0 && theme.count() == 0 && singers.count() == 0 &&
                                  controls.count() > 0 && audience.count() > 0;
    results["selectionStable"] =
        show.rotation->selectedSingerIndex() == 99 && show.rotation->singerRows().size() == 100;
}

/// The values of the last pass, as the next start of the program will read them.
bool controlsAreStored()
{
    const QSettings store;
    const std::pair<const char *, double> values[] = {
        {"playback/musicVolume", 0.5},        {"audience/lyricDisplayScale", 1.25}, {"audience/marqueeSpeed", 72},
        {"audience/progressBarThickness", 9}, {"playback/jogSeconds", 11},          {"playback/karaokeSkipSeconds", 4},
        {"playback/introFadeSeconds", 3},     {"playback/outroFadeSeconds", 5},
    };
    const auto isStored = [](const QVariant &value, double wanted) {
        return std::abs(value.toDouble() - wanted) <= 1e-4;
    };
    for (const auto &[key, wanted] : values) {
        if (!isStored(store.value(key), wanted))
            return false;
    }
    return store.value("equalizer/gains").toList().value(5).toDouble() == 2.0 &&
           isStored(store.value("audience/textFieldFontSizes").toList().value(0), 33.0);
}

/// The store is written aside. No timer runs meanwhile, or the delayed save would stand in for a release that did
/// nothing.
bool controlsGetStored()
{
    for (const QDeadlineTimer patience(2000); !controlsAreStored(); QThread::msleep(10)) {
        if (patience.hasExpired())
            return false;
        QCoreApplication::sendPostedEvents();
    }
    return true;
}

/// Judges a moment later what the player was told meanwhile.
void judgeSoon(Show &show, std::shared_ptr<SeekRecorder> seeks, std::function<void(const QList<double> &)> judge)
{
    QTimer::singleShot(100ms, &show, [seeks, judge] { judge(seeks->positions); });
}

} // namespace

void playbackResponsiveness(Workflow &night, const NightClips &)
{
    Show &show = night.operatorState;
    const auto results = std::make_shared<QJsonObject>();
    night.extraObserver = [results] { return *results; };

    night.addStep("Prepare a large rotation with visible EQ", {{"singers", 100}, {"equalizerVisible", true}},
                  [&show] { fillRotation(show); });
    night.addStep("Continuous controls preserve collections, theme and selection",
                  {{"controlIsolation", true}, {"selectionStable", true}},
                  [&show, results] { dragControls(show, *results); });
    night.addStep("Repeated normalized EQ input is silent", {{"noOpSilent", true}}, [&show, results] {
        const SignalCounter equalizer(show, &OperatorSignals::equalizerChanged);
        for (int i = 0; i < 100; ++i)
            show.equalizer->setEqualizerBandGain(5, 2.0);
        (*results)["noOpSilent"] = equalizer.count() == 0;
    });
    night.addStep("Released controls persist their final values", {{"controlSettingsPersist", true}}, [&show, results] {
        show.settings->flushControlSettings();
        (*results)["controlSettingsPersist"] = controlsGetStored();
    });
    night.addStep("Stage a song for scrubbing", {{"currentLoaded", true}},
                  [&show] { show.transport->nextPerformance(); });
    night.addStep("Scrub release applies only the latest requested position", {{"finalSeekWins", true}},
                  [&show, results] {
                      const SeekRecorder seeks(show);
                      show.seeking->requestPlaybackSeek(1000);
                      show.seeking->requestPlaybackSeek(2000);
                      show.seeking->requestPlaybackSeek(2500, true);
                      (*results)["finalSeekWins"] = seeks.positions == QList<double>{2500};
                  });
    night.addStep("A direct seek supersedes pending scrub motion", {{"directSeekWins", true}}, [&show, results] {
        const auto seeks = std::make_shared<SeekRecorder>(show);
        show.seeking->requestPlaybackSeek(3000);
        show.seeking->seekPlayback(1500);
        judgeSoon(show, seeks, [results](const QList<double> &positions) {
            (*results)["directSeekWins"] = positions == QList<double>{1500};
        });
    });
    night.addStep("Changing songs cancels an old scrub", {{"sourceSeekCancelled", true}}, [&show, results] {
        const auto seeks = std::make_shared<SeekRecorder>(show);
        show.seeking->requestPlaybackSeek(3000);
        show.transport->nextPerformance();
        judgeSoon(show, seeks, [results](const QList<double> &positions) {
            (*results)["sourceSeekCancelled"] = !positions.contains(3000);
        });
    });
}

} // namespace kest::qtquick
