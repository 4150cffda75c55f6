// The bar that says, before the show, what still needs attention, and leads there.
#include "audience/AudienceDisplay.h"
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "selftest/Scenarios.h"
#include "selftest/SignalCounter.h"
#include "selftest/Workflow.h"

#include <QQuickItem>
#include <QQuickWindow>

#include <algorithm>
#include <memory>

namespace kest::qtquick {

namespace {

constexpr int audioPane = 3;
constexpr int remotePane = 10;

QString chip(const QString &area)
{
    return u"tonightBarChip_"_s + area;
}

QString fixButton(const QString &area)
{
    return u"tonightBarTarget_"_s + area;
}

QJsonObject observeChips(Workflow &night)
{
    QJsonArray widths;
    double narrowest = 1e9, widest = 0;
    for (const char *area : {"identity", "library", "media", "audio", "audience", "remote", "recovery", "next"}) {
        if (const auto *shown = qobject_cast<QQuickItem *>(night.shownObject(chip(area)))) {
            widths.append(shown->width());
            narrowest = std::min(narrowest, shown->width());
            widest = std::max(widest, shown->width());
        }
    }
    const auto offersFix = [&night](const char *area) { return night.shownObject(fixButton(area)) != nullptr; };
    const auto healthy = {"identity", "library", "media", "audio", "remote", "recovery"};
    return {{"tonightBarChipWidths", widths},
            {"tonightBarFluidWidths", widths.size() >= 4 && widest - narrowest > 12},
            {"tonightBarHealthyFixButtonsHidden", std::ranges::none_of(healthy, offersFix)},
            {"tonightBarAudienceFixVisible", offersFix("audience")},
            {"tonightBarAudioFixVisible", offersFix("audio")}};
}

QJsonObject observeBar(Workflow &night)
{
    const QQuickItem *bar = night.quickItem("tonightBar");
    return {{"assistBarMode", night.window()->property("assistBarMode").toString()},
            {"tonightBarVisible", bar && bar->isVisible()},
            {"tonightBarCollapsed", bar && bar->height() < 1},
            {"tonightBarConfirmVisible", night.shownObject("tonightBarConfirm") != nullptr},
            {"tonightBarSessionConfirmed", night.valueOf("tonightBarContent", "sessionConfirmed").toBool()}};
}

class Announcements
{
public:
    explicit Announcements(OperatorSignals &show)
        : m_changed(show, &OperatorSignals::changed)
        , m_playback(show, &OperatorSignals::playbackControlsChanged)
        , m_status(show, &OperatorSignals::statusChanged)
    {}

    QJsonObject counts(const QString &prefix) const
    {
        return {{prefix + u"ChangedSignals"_s, m_changed.count()},
                {prefix + u"PlaybackSignals"_s, m_playback.count()},
                {prefix + u"StatusSignals"_s, m_status.count()}};
    }

private:
    SignalCounter m_changed, m_playback, m_status;
};

/// What the last move of the volume announced, and what has been announced since it began.
class VolumeProbe
{
public:
    explicit VolumeProbe(KestQtQuickOperatorState &show) : m_show(show) { restart(); }

    void setVolume(double volume)
    {
        restart();
        m_show.volumes->setAppVolume(volume);
        m_last = m_live->counts(u"lastAppVolume"_s);
    }
    QJsonObject counts() const { return m_last + m_live->counts(u"appVolume"_s); }

private:
    void restart() { m_last = m_live.emplace(m_show).counts(u"lastAppVolume"_s); }

    KestQtQuickOperatorState &m_show;
    std::optional<Announcements> m_live;
    QJsonObject m_last;
};

} // namespace

void tonightBarTargets(Workflow &night, const NightClips &)
{
    if (!night.window())
        return exitWithFailureSoon();
    auto &show = night.operatorState;
    show.audience->hideAudience();
    show.windows->hideSettingsDialog();
    show.profiles->hideProfilesDialog();
    show.volumes->setAppVolume(0.8);
    night.window()->setProperty("assistBarMode", u"tonight"_s);
    const auto probe = std::make_shared<VolumeProbe>(show);
    night.extraObserver = [&night, probe] { return observeBar(night) + observeChips(night) + probe->counts(); };

    const auto clicking = [&night](const QString &name) { return [&night, name] { night.clickItem(name); }; };
    const QJsonObject quiet{{"tonightBarHealthyFixButtonsHidden", true}};
    const QJsonObject narrowSignals{
        {"lastAppVolumeChangedSignals", 0}, {"lastAppVolumePlaybackSignals", 1}, {"lastAppVolumeStatusSignals", 1}};

    night.addStep("Tonight Bar uses fluid chips and quiet healthy states",
                  quiet + QJsonObject{{"assistBarMode", "tonight"},
                                      {"tonightBarVisible", true},
                                      {"tonightBarFluidWidths", true},
                                      {"tonightBarAudienceFixVisible", true},
                                      {"tonightBarConfirmVisible", true}});
    night.addStep("Audience fix target shows the audience display",
                  {{"audienceVisible", true}, {"tonightBarAudienceFixVisible", false}},
                  clicking(fixButton("audience")));
    night.addStep("Muted app audio exposes a fix target",
                  narrowSignals + QJsonObject{{"tonightBarAudioFixVisible", true}}, [probe] { probe->setVolume(0); });
    night.addStep("Audio fix target opens Audio settings",
                  {{"settingsVisible", true}, {"settingsPaneIndex", audioPane}}, clicking(fixButton("audio")));
    night.addStep("Close Audio settings", {{"settingsVisible", false}}, night.calling("hideSettingsDialog"));
    night.addStep("Healthy profile chip still navigates without a fix button", {{"profilesDialogVisible", true}},
                  clicking(chip("identity")));
    night.addStep("Close Profiles", {{"profilesDialogVisible", false}}, night.calling("hideProfilesDialog"));
    night.addStep("Restore healthy audio before quiet remote routing",
                  quiet + narrowSignals + QJsonObject{{"tonightBarAudioFixVisible", false}},
                  [probe] { probe->setVolume(0.8); });
    night.addStep("Remote chip routes to Remote settings while its fix button stays quiet",
                  quiet + QJsonObject{{"settingsVisible", true}, {"settingsPaneIndex", remotePane}},
                  clicking(chip("remote")));
    night.addStep("Close Remote settings", {{"settingsVisible", false}}, night.calling("hideSettingsDialog"));
    night.addStep("I Confirm marks the session ready and collapses the Tonight Bar",
                  {{"tonightBarVisible", false}, {"tonightBarCollapsed", true}, {"tonightBarSessionConfirmed", true}},
                  clicking("tonightBarConfirm"));
}

} // namespace kest::qtquick
