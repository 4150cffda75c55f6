// An ad is written in the Settings window, and the Tonight bar leads back to it.
#include "audience/AudienceAds.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "profiles/DjProfiles.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QJSValue>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

constexpr int adsPane = 13;

QVariant editorValue(Workflow &night, const char *property)
{
    const QObject *editor = night.object(u"adCardsEditor"_s);
    return editor ? editor->property(property) : QVariant();
}

std::function<void()> editorDoes(Workflow &night, const char *function)
{
    return [&night, function] {
        if (QObject *editor = night.object(u"adCardsEditor"_s))
            QMetaObject::invokeMethod(editor, function);
    };
}

std::function<void()> typeTime(Workflow &night, const QString &name, const QString &text)
{
    return [&night, name, text] {
        if (QObject *field = night.awaitItem(name); field && field->setProperty("text", text))
            QMetaObject::invokeMethod(field, "editingFinished");
    };
}

void saveTextCard(Workflow &night)
{
    QVariantMap draft = editorValue(night, "draft").toMap();
    draft.insert({{u"title"_s, u"Welcome to karaoke"_s},
                  {u"text"_s, u"Ask your host to join the rotation"_s},
                  {u"startTime"_s, u"0000"_s},
                  {u"endTime"_s, u"2359"_s},
                  {u"durationSeconds"_s, 35}});
    if (QObject *editor = night.object(u"adCardsEditor"_s))
        editor->setProperty("draft", draft);
    editorDoes(night, "save")();
}

} // namespace

void adCards(Workflow &night, const NightClips &)
{
    auto &show = night.operatorState;
    show.profiles->completeStartupProfileSelection();
    const auto surfaceReady = std::make_shared<bool>(false);
    const auto readyAfter = [&night, surfaceReady](std::chrono::milliseconds time) {
        *surfaceReady = false;
        QTimer::singleShot(time, &night, [surfaceReady] { *surfaceReady = true; });
    };
    night.extraObserver = [&night, &show, surfaceReady] {
        const QVariantMap draft = editorValue(night, "draft").toMap();
        const QVariantList cards = show.ads->scheduledAudienceAds();
        return QJsonObject{{"draftStart", draft.value(u"startTime"_s).toString()},
                           {"draftEnd", draft.value(u"endTime"_s).toString()},
                           {"savedStart", cards.value(0).toMap().value(u"startTime"_s).toString()},
                           {"surfaceReady", *surfaceReady},
                           {"adCount", cards.size()},
                           {"editorPresent", night.shownObject(u"adCardsEditor"_s) != nullptr},
                           {"draftDirty", editorValue(night, "dirty").toBool()},
                           {"moreTimesVisible", editorValue(night, "moreTimesVisible").toBool()},
                           {"validationError", !editorValue(night, "errorText").toString().isEmpty()}};
    };

    night.addStep(
        "Open the visual ad editor",
        {{"editorPresent", true}, {"settingsVisible", true}, {"settingsPaneIndex", adsPane}, {"surfaceReady", true}},
        [&night, &show, readyAfter] {
            readyAfter(1s);
            show.windows->showSettingsDialog();
            if (night.waitFor([&night] { return night.shownObject(u"settingsWindow"_s) != nullptr; }))
                QMetaObject::invokeMethod(night.object(u"settingsWindow"_s), "showAdsTab");
        });
    night.addStep("Create a draft without persisting it", {{"draftDirty", true}, {"adCount", 0}},
                  editorDoes(night, "add"));
    night.addStep("Reject incomplete ads", {{"validationError", true}, {"adCount", 0}}, editorDoes(night, "save"));
    night.addStep("Format compact start time on editing finished", {{"draftStart", "21:00"}},
                  typeTime(night, u"adStartTimeField"_s, u"2100"_s));
    night.addStep("Format compact end time on editing finished", {{"draftEnd", "09:30"}},
                  typeTime(night, u"adEndTimeField"_s, u"930"_s));
    night.addStep("Save a text card through the editor",
                  {{"adCount", 1}, {"draftDirty", false}, {"savedStart", "00:00"}}, [&night] { saveTextCard(night); });
    night.addStep("Inspect the saved card surface", {{"adCount", 1}}, [&night] {
        night.savePicture(night.object(u"settingsWindow"_s), u".ads"_s);
        night.saveScreenshot(u".tonight"_s);
    });
    night.addStep("Expand secondary ad times", {{"moreTimesVisible", true}},
                  [&night] { night.clickShownItem(u"adMoreTimesButton"_s); });
    night.addStep("Collapse secondary ad times", {{"moreTimesVisible", false}},
                  [&night] { night.clickShownItem(u"adMoreTimesButton"_s); });
    night.addStep("Keep next ad visible after show confirmation", {{"settingsVisible", false}, {"surfaceReady", true}},
                  [&show, readyAfter] {
                      readyAfter(600ms);
                      show.session->confirmSessionReady();
                      show.windows->hideSettingsDialog();
                  });
    night.addStep("Inspect the compact Tonight Bar", {}, [&night] { night.saveScreenshot(u".tonight"_s); });
    night.addStep("Tonight Bar next-ad chip opens Ad Cards",
                  {{"settingsVisible", true}, {"settingsPaneIndex", adsPane}}, [&night, &show] {
                      show.windows->setSettingsPaneIndex(0);
                      night.clickItem(u"tonightBarNextAd"_s);
                  });
}

} // namespace kest::qtquick
