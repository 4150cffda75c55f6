#include "audience/AudienceDisplay.h"

#include "appearance/ColorRules.h"
#include "audience/AudienceAds.h"
#include "audience/AudienceTexts.h"
#include "base/Feedback.h"
#include "desk/OperatorWindows.h"
#include "diagnostics/Displays.h"
#include "playback/CurrentSong.h"
#include "playback/LyricsDisplay.h"
#include "rotation/NextPerformance.h"

#include <QGuiApplication>
#include <QScreen>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

QList<AudienceScreenEntry> audienceScreenEntries()
{
    QList<AudienceScreenEntry> entries;
    const DisplayInfoList displays = listDisplays();
    for (const DisplayInfo &display : displays)
        entries.append({display.name, display.geometry});
    return entries;
}

QRect primaryScreenGeometry()
{
    const DisplayInfoList displays = listDisplays();
    const auto primary = std::find_if(displays.begin(), displays.end(), [](const auto &each) { return each.primary; });
    if (primary != displays.end())
        return primary->geometry;
    return displays.isEmpty() ? QRect() : displays.first().geometry;
}

int screenCount()
{
    return int(QGuiApplication::screens().size());
}

} // namespace

void AudienceDisplay::start()
{
    rememberScreen();
    refreshNowPlayingLine();
    refreshUpNextLine();
}

// --- The window and its screen ---------------------------------------------------------------------------------------

bool AudienceDisplay::audiencePerformanceActive() const
{
    const CurrentSong &song = *m_features.currentSong;
    return event().loadedSongId() > 0 && !song.currentPath().isEmpty() &&
           !song.performance().currentPerformanceCompleted && !event().isStopped();
}

QStringList AudienceDisplay::audienceScreenNames() const
{
    return audienceScreenLabels(audienceScreenEntries());
}

QPoint AudienceDisplay::screenOrigin() const
{
    return audienceScreenOrigin(audienceScreenEntries(), settings.audienceScreenIndex, primaryScreenGeometry());
}

void AudienceDisplay::rememberScreen()
{
    m_screen = QGuiApplication::screens().value(settings.audienceScreenIndex);
    m_screenName = m_screen ? m_screen->name() : QString();
    m_lostScreen.reset();
}

void AudienceDisplay::setAudienceScreenIndex(int value)
{
    const int index = limitAudienceScreenIndex(value, screenCount());
    if (change(settings.audienceScreenIndex, index, &OperatorSignals::changed,
               u"Audience moved to "_s + audienceScreenNames().value(index, u"display"_s)))
        rememberScreen();
}

void AudienceDisplay::apply(const AudienceWindowChange &change)
{
    settings.audienceScreenIndex = change.screenIndex;
    m_audienceVisible = change.visible;
    m_audienceFullscreen = change.fullscreen;
    rememberScreen();
    tell(change.statusText);
}

void AudienceDisplay::showAudience()
{
    apply(showAudienceChange(settings.audienceScreenIndex, m_audienceFullscreen, screenCount()));
}

void AudienceDisplay::hideAudience()
{
    apply(hideAudienceChange(settings.audienceScreenIndex));
}

void AudienceDisplay::toggleAudience()
{
    apply(toggleAudienceChange(settings.audienceScreenIndex, m_audienceVisible, m_audienceFullscreen));
}

void AudienceDisplay::toggleAudienceFullscreen()
{
    apply(audienceWindowToast(settings.audienceScreenIndex, m_audienceFullscreen));
}

void AudienceDisplay::cycleAudienceDisplay()
{
    if (screenCount() < 1)
        return;
    setAudienceScreenIndex(nextAudienceScreenIndex(settings.audienceScreenIndex, screenCount()));
    showAudience();
}

void AudienceDisplay::screenRemoved()
{
    const int present = int(QGuiApplication::screens().indexOf(m_screen.data()));
    if (m_screen && present >= 0) { // Another one went: this one may have another number now.
        settings.audienceScreenIndex = present;
        return;
    }
    const LostScreen lost{m_screenName, m_audienceFullscreen};
    if (settings.audienceScreenIndex >= screenCount())
        settings.audienceScreenIndex = 0;
    rememberScreen();
    m_lostScreen = lost;
    if (!m_audienceVisible)
        return;
    m_features.feedback->showToast(u"Audience display disconnected"_s);
    // The projector is gone. Its picture must not cover the operator's window, in the middle of a song least of all.
    m_audienceFullscreen = false;
    m_features.windows->bringOperatorWindowForward();
}

void AudienceDisplay::screenAdded()
{
    const auto screens = QGuiApplication::screens();
    const auto isLost = [this](const QScreen *screen) { return m_lostScreen && screen->name() == m_lostScreen->name; };
    const auto returned = std::find_if(screens.begin(), screens.end(), isLost);
    if (returned == screens.end())
        return;
    settings.audienceScreenIndex = int(returned - screens.begin());
    m_audienceFullscreen = m_lostScreen->fullscreen;
    rememberScreen();
}

// --- Lines about the event -------------------------------------------------------------------------------------------

QString AudienceDisplay::audienceMarqueeText() const
{
    const CurrentSong &song = *m_features.currentSong;
    const NextPerformance &next = *m_features.nextPerformance;
    QList<MarqueeRow> rows;
    for (const QueueEntry &entry : next.comingUp(settings.audienceMarqueeSingerCount))
        rows.append({entry.singer.id, entry.singer.name, entry.song.title});
    return composeAudienceMarquee({event().status(), song.currentPath(), song.currentSinger(), song.currentTitle()},
                                  rows, next.nextPerformanceCandidate().singerId, settings.audienceMarqueeSingerCount);
}

void AudienceDisplay::refreshNowPlayingLine()
{
    const CurrentSong &song = *m_features.currentSong;
    m_audienceNowPlayingLine = audienceStatusText(song.currentTitle(), song.currentSinger());
}

void AudienceDisplay::refreshUpNextLine()
{
    m_audienceUpNextLine = upNextText(m_features.nextPerformance->songToStart());
}

// --- Looks -----------------------------------------------------------------------------------------------------------

void AudienceDisplay::publishAudiencePresentation()
{
    m_features.feedback->publishStatus();
    Q_EMIT m_notify.audiencePresentationChanged();
}

void AudienceDisplay::commit(const QString &status)
{
    if (!status.isEmpty())
        say(status);
    saveSoon();
    publishAudiencePresentation();
}

template <typename T>
void AudienceDisplay::set(T &setting, const T &value, const QString &status)
{
    if (setting == value)
        return;
    setting = value;
    commit(status);
}

/// A value that is no colour changes nothing.
void AudienceDisplay::setColor(QString &color, const QString &value)
{
    set(color, normalizeHexColor(value, color));
}

void AudienceDisplay::setAudienceMarqueeEnabled(bool value)
{
    set(settings.audienceMarqueeEnabled, value, value ? u"Audience marquee enabled"_s : u"Audience marquee disabled"_s);
}

void AudienceDisplay::setAudienceMarqueeText(const QString &value)
{
    set(settings.audienceMarqueeText, normalizeMarqueeText(value), u"Audience marquee updated"_s);
}

void AudienceDisplay::setAudienceMarqueeSpeed(int value)
{
    const int speed = kest_settings_clamp_marquee_speed(value);
    set(settings.audienceMarqueeSpeed, speed, u"Audience marquee speed %1 px/s"_s.arg(speed));
}

void AudienceDisplay::setAudienceMarqueeDirection(const QString &value)
{
    set(settings.audienceMarqueeDirection, coreText(kest_settings_normalize_marquee_direction(value.toUtf8())),
        u"Audience marquee direction updated"_s);
}

void AudienceDisplay::setAudienceMarqueeSingerCount(int value)
{
    const int count = kest_settings_clamp_marquee_singer_count(value);
    set(settings.audienceMarqueeSingerCount, count,
        u"Audience marquee will show %1 upcoming singer%2"_s.arg(QString::number(count),
                                                                 count == 1 ? QString() : u"s"_s));
}

void AudienceDisplay::setAudienceMarqueeAtTop(bool value)
{
    set(settings.audienceMarqueeAtTop, value,
        value ? u"Audience marquee moved to top"_s : u"Audience marquee moved to bottom"_s);
}

void AudienceDisplay::setAudienceMarqueeBackgroundColor(const QString &value)
{
    setColor(settings.audienceMarqueeBackgroundColor, value);
}

void AudienceDisplay::setAudienceMarqueeTextColor(const QString &value)
{
    setColor(settings.audienceMarqueeTextColor, value);
}

void AudienceDisplay::setAudienceBackgroundColor(const QString &value)
{
    setColor(settings.audienceBackgroundColor, value);
}

void AudienceDisplay::setAudienceProgressBarColor(const QString &value)
{
    setColor(settings.audienceProgressBarColor, value);
}

void AudienceDisplay::setAudienceProgressBarThickness(int value)
{
    set(settings.audienceProgressBarThickness, kest_settings_clamp_progress_bar_thickness(value));
}

void AudienceDisplay::setAudienceProgressBarPosition(const QString &value)
{
    set(settings.audienceProgressBarPosition, coreText(kest_settings_normalize_progress_bar_position(value.toUtf8())));
}

void AudienceDisplay::setAudienceTextShadowStrength(double value)
{
    const double strength = kest_settings_clamp_text_shadow_strength(value);
    if (std::abs(strength - settings.audienceTextShadowStrength) >= 0.0001)
        set(settings.audienceTextShadowStrength, strength);
}

// --- Text cards ------------------------------------------------------------------------------------------------------

void AudienceDisplay::setAudienceTextField(int index, const QString &text)
{
    if (index < 0 || index >= settings.audienceTextFields.size())
        return;
    settings.audienceTextFields[index] = normalizeMarqueeText(text);
    commit(u"Audience message updated"_s);
}

void AudienceDisplay::setAudienceTextFieldFontSize(int index, double value)
{
    if (setTextFieldFontSizeAt(settings.audienceTextFieldFontSizes, index, value))
        commit(u"Audience message size updated"_s);
}

/// While a card is dragged every step arrives here unsaved; the last one is the drop, often without a further move.
void AudienceDisplay::setAudienceTextFieldPosition(int index, double x, double y, bool persist)
{
    const bool moved =
        setTextFieldPositionAt(settings.audienceTextFieldXPositions, settings.audienceTextFieldYPositions, index, x, y);
    if (persist && (moved || m_hasUnsavedMove)) {
        m_hasUnsavedMove = false;
        commit(u"Audience message position updated"_s);
    } else if (moved) {
        m_hasUnsavedMove = true;
        publishAudiencePresentation();
    }
}

void AudienceDisplay::resetAudienceTextFieldPosition(int index)
{
    if (resetTextFieldPositionAt(settings.audienceTextFieldXPositions, settings.audienceTextFieldYPositions, index))
        commit(u"Audience message position reset"_s);
}

void AudienceDisplay::setCardColor(QStringList &colors, int index, const QString &value, const QString &status)
{
    if (index < 0 || index >= colors.size())
        return;
    colors[index] = normalizeHexColor(value, colors[index]);
    commit(status);
}

void AudienceDisplay::setAudienceTextFieldColor(int index, const QString &value)
{
    setCardColor(settings.audienceTextColors, index, value, u"Audience message colour updated"_s);
}

void AudienceDisplay::setAudienceTextFieldBackgroundColor(int index, const QString &value)
{
    setCardColor(settings.audienceTextBackgroundColors, index, value, u"Audience message background updated"_s);
}

void AudienceDisplay::setAudienceTextFieldBorderColor(int index, const QString &value)
{
    setCardColor(settings.audienceTextBorderColors, index, value, u"Audience message border updated"_s);
}

// --- Background picture ----------------------------------------------------------------------------------------------

QUrl AudienceDisplay::audienceBackgroundImageUrl() const
{
    const QString &path = settings.audienceBackgroundImagePath;
    return path.isEmpty() ? QUrl() : QUrl::fromLocalFile(path);
}

void AudienceDisplay::setAudienceBackgroundImage(const QString &path)
{
    const auto unavailable = [this] { tell(u"Audience background image is unavailable"_s); };
    inBackground<std::optional<QString>>(
        m_backgroundImageCheck, [path] { return inspectAudienceBackgroundImage(path); },
        [this, unavailable](const std::optional<QString> &picture) {
            if (!picture)
                return unavailable();
            settings.audienceBackgroundImagePath = *picture;
            commit(u"Audience background image updated"_s);
        },
        [unavailable](const QString &) { unavailable(); });
}

void AudienceDisplay::clearAudienceBackgroundImage()
{
    m_backgroundImageCheck.cancel();
    settings.audienceBackgroundImagePath.clear();
    saveSoon();
    tell(u"Audience background image cleared"_s);
}

void AudienceDisplay::resetAudienceSettings()
{
    Settings defaults;
    defaults.audienceScreenIndex = settings.audienceScreenIndex;
    defaults.audienceMarqueeText = settings.audienceMarqueeText;
    settings = defaults;
    m_features.lyrics->settings = {};
    m_features.ads->settings = {};
    m_backgroundImageCheck.cancel();
    m_features.ads->scheduleChanged();
    Q_EMIT m_notify.scheduledAudienceAdChanged();
    commit(u"Audience settings reset"_s);
    Q_EMIT m_notify.changed(); // The operator's own lyrics colours went back too.
}

} // namespace kest::qtquick
