// The venue's ads on a night with 100 singers and 500,000 songs: a huge poster and a clip on a screen of 1920 x 1080
// that the processor paints, and a full list of cards in Settings while a song plays. The baseline of the poster is the
// same second without an ad, that of the memory the clip's twentieth showing. Times are by the clock, less the time in
// which others had the processor.
#include "audience/AudienceAds.h"
#include "audience/AudienceDisplay.h"
#include "benchmarks/busy_night.h"
#include "playback/Transport.h"
#include "selftest/SelfTestSupport.h"

#include <QMediaPlayer>
#include <QQuickItem>
#include <QVideoFrame>
#include <QVideoSink>

using namespace kest::qtquick;

namespace {

QVariantMap card(const QString &mediaType, const QString &mediaPath = {})
{
    return {{"title", "Bar"},       {"text", "Two for one"}, {"mediaType", mediaType}, {"mediaPath", mediaPath},
            {"startTime", "00:00"}, {"endTime", "23:59:59"}, {"durationSeconds", 600}};
}

QString makeMedia(const QString &path, const QString &size, int frames)
{
    if (QProcess::execute("ffmpeg", {"-loglevel", "error", "-f", "lavfi", "-i", "testsrc2=size=" + size, "-frames:v",
                                     QString::number(frames), path}) != 0)
        qFatal("%s could not be made", qPrintable(path));
    return path;
}

class Room
{
public:
    explicit Room(KestQtQuickOperatorState &state) : m_state(state)
    {
        state.audience->toggleAudienceFullscreen();
        m_window = static_cast<QQuickWindow *>(windowTitled("Kest Audience"));
        m_image = m_window->findChild<QQuickItem *>("scheduledAdImage");
        m_player = m_window->findChild<QMediaPlayer *>("scheduledAdVideoPlayer");
        stand(1000);
    }

    /// Answers the longest turn of the event loop until the picture is on screen.
    double show(const QVariantMap &ad)
    {
        QObject watcher;
        bool hasFrame = false, drawn = false;
        QObject::connect(m_player->videoSink(), &QVideoSink::videoFrameChanged, &watcher,
                         [&](const QVideoFrame &frame) { hasFrame = frame.isValid(); });
        QObject::connect(m_window, &QQuickWindow::frameSwapped, &watcher,
                         [&] { drawn = hasFrame || (m_image->isVisible() && m_image->property("progress") == 1.0); });
        return longestTurn([&] { m_state.ads->setScheduledAudienceAds({ad}); }, [&] { return drawn; }).whole;
    }
    void clear()
    {
        m_state.ads->setScheduledAudienceAds({});
        waitForFrame(*m_window);
    }
    /// From Start to the first frame without the ad.
    double start()
    {
        const double time = untilDrawn(*m_window, [&] { m_state.transport->playPause(); });
        if (m_window->property("scheduledAdActive").toBool())
            qFatal("the ad is still there: %s", qPrintable(m_state.property("status").toString()));
        return time;
    }

private:
    KestQtQuickOperatorState &m_state;
    QQuickWindow *m_window;
    QQuickItem *m_image;
    QMediaPlayer *m_player;
};

void measureShowings(Room &room, const QVariantMap &clip)
{
    double early = 0;
    for (int showing = 1; showing <= 200; ++showing) {
        room.show(clip);
        room.clear();
        if (showing == 20)
            early = settledMegabytes();
    }
    const double late = settledMegabytes();
    std::printf("%-52s %7.0f MB, %.2f x that after 20 (aim: level)\n", "memory after 200 showings of the clip", late,
                late / early);
}

double scrollingCards(RunningProgram &program)
{
    auto &state = program.operatorState();
    state.ads->setScheduledAudienceAds(QVariantList(128, card("text")));
    const QObject *loader = program.window().findChild<QObject *>("settingsDialogLoader");
    const auto loaded = [loader] { return qvariant_cast<QQuickWindow *>(loader->property("item")); };
    longestTurn([&] { state.windows->showSettingsDialog(); }, loaded);
    QQuickWindow &settings = *loaded();
    QMetaObject::invokeMethod(&settings, "showAdsTab");
    stand(5000); // for the rows beyond the first screenful
    QQuickItem *page = settings.findChild<QQuickItem *>("adCardsEditor");
    const double height = page->height();
    while (!page->inherits("QQuickFlickable"))
        page = page->parentItem();
    return percentile(95, 100, [&](int step) {
        return untilDrawn(settings,
                          [&] { page->setProperty("contentY", int(step * (height - page->height()) / 100)); });
    });
}

} // namespace

int main(int argc, char **argv)
{
    TimedApplication application(argc, argv);
    SoundServer::instance();
    RunningProgram program;
    KestQtQuickOperatorState &state = program.operatorState();
    prepareBusyNight(program, application.home, 120);
    const QVariantMap poster = card("image", makeMedia(application.home.filePath("poster.jpg"), "6000x4000", 1));
    const QVariantMap clip = card("video", makeMedia(application.home.filePath("clip.mp4"), "1280x720", 50));
    state.transport->nextPerformance();
    Room room(state);

    const QDeadlineTimer second(1s);
    std::printf("%-52s %7.1f ms\n", "the longest turn of the event loop without an ad",
                longestTurn([] {}, [&] { return second.hasExpired(); }).whole);
    print("while a poster of 24 megapixels comes up", room.show(poster), 50);
    print("the poster is gone after Start", room.start(), 100);
    state.transport->stopPlayback();
    room.clear();
    measureShowings(room, clip);
    room.show(clip);
    print("the clip is gone after Start", room.start(), 100);
    print("scrolling 128 cards, 95 of 100", scrollingCards(program), 25);
}
