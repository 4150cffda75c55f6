#include "selftest/startup/UiSurfaceReport.h"

#include "appearance/Appearance.h"
#include "base/Clock.h"
#include "desk/OperatorWindows.h"
#include "library/MediaIndexing.h"
#include "remote/RemoteService.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "selftest/WindowObjects.h"
#include "shell/KestQtQuickApp.h"

#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

/// Whether a picture shows anything, from a grid of its pixels.
struct PictureSample
{
    enum class Transparent { Skipped, Counted };

    PictureSample(const QImage &picture, QSize grid, Transparent transparent)
    {
        for (int y = 0; y < picture.height(); y += std::max(1, picture.height() / grid.height())) {
            for (int x = 0; x < picture.width(); x += std::max(1, picture.width() / grid.width())) {
                const QColor color = picture.pixelColor(x, y);
                if (color.alpha() == 0 && transparent == Transparent::Skipped)
                    continue;
                const int luminance = qRound(0.2126 * color.red() + 0.7152 * color.green() + 0.0722 * color.blue());
                colors.insert(color.rgba());
                darkest = std::min(darkest, luminance);
                brightest = std::max(brightest, luminance);
                ++count;
            }
        }
    }

    QSet<QRgb> colors;
    int count = 0, darkest = 255, brightest = 0;
};

/// Also the rows of a list, which are no children of it as objects. One that is shown comes first.
const QQuickItem *itemBelow(const QQuickItem &parent, const QString &name)
{
    const QQuickItem *hidden = nullptr;
    for (const QQuickItem *child : parent.childItems()) {
        const QQuickItem *found = child->objectName() == name ? child : itemBelow(*child, name);
        if (found && found->isVisible())
            return found;
        hidden = hidden ? hidden : found;
    }
    return hidden;
}

QStringList textsOf(const QJsonValue &rows, const char *key)
{
    QStringList texts;
    for (const QJsonValue &row : rows.toArray()) {
        if (!row["separator"].toBool())
            texts.append(row[key].toString());
    }
    return texts;
}

bool hasEveryMenuAndKey(const QJsonObject &snapshot)
{
    const QStringList titles = textsOf(snapshot["menus"], "title");
    QStringList keys;
    for (int number = 1; number <= 12; ++number)
        keys.append(detailText("F%1", number));
    return snapshot["passed"].toBool() && textsOf(snapshot["functionKeys"], "key") == keys &&
           titles == QStringList{"File", "Profile", "Edit", "View", "Audience", "Tools", "Window", "Help"} &&
           textsOf(snapshot["menus"][titles.indexOf("Window")]["items"], "text") ==
               QStringList{"Minimize", "Zoom", "Close Window", "Bring All to Front"};
}

class SurfaceReport
{
public:
    SurfaceReport(KestQtQuickApp &app, const UiSurfaceReportRequest &request)
        : m_request(request)
        , m_show(app.operatorState())
        , m_window(*static_cast<QQuickWindow *>(app.operatorWindow()))
        , m_objects(app)
    {}

    QJsonObject take()
    {
        if (!m_options.commandLabelMode.isEmpty())
            m_show.appearance->setCommandLabelMode(m_options.commandLabelMode);
        applyRequestedTheme(m_show, m_options);
        waitUntil([this] { return windowsHaveSettled(); }, windowPatience);
        captureSurface();
        countFixture();
        captureAudience();
        judge("remoteSmokePassed", !m_request.remoteQueueRequested || m_show.remote->remoteQueueEnabled());
        measureLayout();
        judge("launchWindowModePassed", isInItsOpenMode());
        readMenus();
        readSettingsSearch();
        copyVerdicts();
        note({{"ok", m_verdict.passed},
              {"shell", "Qt Quick"},
              {"winUI", false},
              {"juce", false},
              {"launchWindowMode", m_show.windows->operatorWindowOpenMode()},
              {"themeBodyFont", m_window.property("themeBodyFont").toString()},
              {"themeTitleFont", m_window.property("themeTitleFont").toString()},
              {"themePreset", m_show.appearance->skinPreset()},
              {"themeEditorVisible", m_options.showThemeEditor || m_options.surface == "theme-editor"},
              {"generatedAt", utcStamp()}});
        if (!m_verdict.passed)
            qCritical().noquote() << "Failed checks:" << m_verdict.failures.join(", ");
        return m_report;
    }

private:
    bool windowsHaveSettled()
    {
        const auto isShown = [](const QWindow *window) { return window && window->isExposed(); };
        const QQuickWindow *surface = m_title.isEmpty() ? &m_window : windowTitled(m_title);
        return isShown(surface) && isShown(&m_window) && isInItsOpenMode() &&
               (m_options.surface != "profiles-small" || surface->contentItem()->size() == surface->minimumSize()) &&
               (m_options.settingsSearch.isEmpty() || setting("settingsSearchActive").toBool()) &&
               (m_options.audienceReport.isEmpty() || isShown(windowTitled("Kest Audience")));
    }

    bool isInItsOpenMode() const
    {
        if (m_show.windows->operatorWindowOpenMode() == "fullscreen")
            return m_window.property("operatorFullscreen").toBool() &&
                   m_window.geometry() == m_window.screen()->geometry();
        return m_window.visibility() == QWindow::Maximized;
    }

    static QImage showAndGrab(QQuickWindow &window)
    {
        if (!window.isVisible())
            window.show();
        return window.grabWindow();
    }

    void captureSurface()
    {
        QQuickWindow *own = m_title.isEmpty() ? nullptr : windowTitled(m_title);
        const bool separate = own && own != &m_window;
        judge("surfaceWindowFound", m_title.isEmpty() || separate);
        judge("surfaceRouteSmokePassed", m_options.surface == "updates"
                                             ? m_window.property("updateReviewVisible").toBool()
                                             : m_request.surface.opened);
        const QImage picture = showAndGrab(separate ? *own : m_window);
        judge("imageSaved", picture.save(m_options.uiReport, "PNG"));
        if (separate)
            m_window.grabWindow().save(m_options.uiReport + ".operator.png", "PNG");

        QSize least = m_title.isEmpty() ? QSize(800, 600) : QSize(480, 360);
        if (m_options.surface == "about")
            least.setHeight(240);
        const PictureSample sample(picture, {96, 64}, PictureSample::Transparent::Skipped);
        const int range = sample.brightest - sample.darkest;
        recordCheck(m_verdict, picture.width() >= least.width() && picture.height() >= least.height(),
                    "the picture is too small");
        recordCheck(m_verdict, sample.count >= 100 && sample.colors.size() >= 12 && range >= 24,
                    "the picture is blank");
        note({{"surface", m_options.surface},
              {"surfaceWindowTitle", m_title},
              {"image", m_options.uiReport},
              {"width", picture.width()},
              {"height", picture.height()},
              {"sampledColors", sample.colors.size()},
              {"nonTransparentSamples", sample.count},
              {"luminanceRange", range},
              {"minimumCaptureWidth", least.width()},
              {"minimumCaptureHeight", least.height()}});
    }

    void captureAudience()
    {
        const QString &path = m_options.audienceReport;
        QQuickWindow *window = path.isEmpty() ? nullptr : windowTitled("Kest Audience");
        const QImage picture = window ? showAndGrab(*window) : QImage();
        const qsizetype colors = PictureSample(picture, {80, 48}, PictureSample::Transparent::Counted).colors.size();
        judge("audienceSmokePassed", path.isEmpty() || (picture.save(path, "PNG") && picture.width() >= 640 &&
                                                        picture.height() >= 360 && colors >= 8));
        note({{"audienceImage", path},
              {"audienceWidth", picture.width()},
              {"audienceHeight", picture.height()},
              {"audienceSampledColors", colors}});
    }

    void countFixture()
    {
        const qsizetype singers = m_show.rotation->singerRows().size(), queued = m_show.queue->queueRows().size();
        const qsizetype selected = m_show.queue->selectedSingerQueueRows().size(),
                        songs = m_show.mediaIndex->songCount();
        judge("fixturePopulated", singers >= 3 && queued >= 3 && selected >= 2 && songs >= 3);
        note({{"singerCount", singers},
              {"queueCount", queued},
              {"selectedSingerQueueCount", selected},
              {"songCount", songs}});
    }

    /// Empty for an item that is missing or hidden. It is noted in the report.
    QRectF namedItemSceneRect(const QString &name)
    {
        const QQuickItem *item = m_objects.item(name);
        const QRectF rect = item && item->isVisible() ? item->mapRectToScene({{0, 0}, item->size()}) : QRectF();
        m_geometry[name] =
            QJsonObject{{"x", rect.x()}, {"y", rect.y()}, {"width", rect.width()}, {"height", rect.height()}};
        return rect;
    }

    bool itemsInAxisOrder(Qt::Orientation axis, const QStringList &names)
    {
        bool ordered = true;
        double end = -1;
        for (const QString &name : names) {
            const QRectF rect = namedItemSceneRect(name);
            ordered &= !rect.isEmpty() && (axis == Qt::Vertical ? rect.top() : rect.left()) >= end - 1;
            end = axis == Qt::Vertical ? rect.bottom() : rect.right();
        }
        return ordered;
    }

    void measureLayout()
    {
        bool placed = itemsInAxisOrder(Qt::Horizontal, {"singersPanel", "queuePanel", "playbackPanel"});
        placed &= itemsInAxisOrder(Qt::Vertical, {"singersPanel", "compactUtility"});
        placed &= itemsInAxisOrder(Qt::Vertical, {"playbackPanel", "fillerPanel"});
        placed &= itemsInAxisOrder(Qt::Horizontal, {"queueTab", "historyTab", "queueAdd", "queueModeMenuButton"});
        placed &= itemsInAxisOrder(Qt::Horizontal,
                                   {"fillerDeckModeSelector", "fillerModeSelector", "fillerTransitionSelector",
                                    "fillerTrackBehaviorSelector", "fillerOrderSelector"});
        placed &= itemsInAxisOrder(Qt::Horizontal, {"fillerCardA", "fillerCardB"});
        namedItemSceneRect("bottomStatusStrip");
        judge("layoutPlacementPassed", placed);
        note({{"layoutGeometry", m_geometry}});
    }

    void readMenus()
    {
        QVariant answer;
        QMetaObject::invokeMethod(&m_window, "uiParitySnapshot", qReturnArg(answer));
        const QJsonObject snapshot = QJsonObject::fromVariantMap(answer.toMap());
        judge("uiParitySmokePassed", hasEveryMenuAndKey(snapshot));
        note({{"uiParitySnapshot", snapshot}});
    }

    QVariant setting(const char *property)
    {
        const QObject *settings = m_objects.find("settingsWindow");
        return settings ? settings->property(property) : QVariant();
    }

    /// A namesake in another window does not count.
    const QObject *inSettings(const QString &name)
    {
        const auto *settings = qobject_cast<QQuickWindow *>(m_objects.find("settingsWindow"));
        if (!settings)
            return nullptr;
        const QObject *item = itemBelow(*settings->contentItem(), name);
        return item ? item : settings->findChild<QObject *>(name);
    }

    void readSettingsSearch()
    {
        const QString &query = m_options.settingsSearch, &pane = m_options.settingsSearchPane;
        const QString &anchorName = m_options.settingsSearchAnchor;
        const QString actualText = setting("settingsSearchText").toString();
        const QString actualPane = setting("currentSettingsPaneName").toString();
        const QObject *anchor = anchorName.isEmpty() ? nullptr : inSettings(anchorName);
        const auto *item = qobject_cast<const QQuickItem *>(anchor);
        const bool found = anchorName.isEmpty() || anchor;
        const bool visible = found && (!item || item->isVisible());
        judge("settingsSearchSmokePassed",
              query.isEmpty() || (setting("settingsSearchActive").toBool() && actualText == query &&
                                  (pane.isEmpty() || pane == actualPane) && visible));
        note({{"settingsSearchQuery", query},
              {"settingsSearchExpectedPane", pane},
              {"settingsSearchActualPane", actualPane},
              {"settingsSearchActualText", actualText},
              {"settingsSearchExpectedAnchor", anchorName},
              {"settingsSearchExpectedAnchorFound", found},
              {"settingsSearchExpectedAnchorVisible", visible}});
    }

    void copyVerdicts()
    {
        const UiSmokeResults &found = m_request.results;
        const struct
        {
            const Verdict &verdict;
            const char *passedKey, *detailKey = nullptr;
        } rows[] = {{found.sessionReadiness, "sessionReadinessSmokePassed", "sessionReadinessSmokeDetail"},
                    {found.stateHistory, "stateHistorySmokePassed"},
                    {found.recovery, "recoverySmokePassed"},
                    {found.playbackRotation, "playbackRotationSmokePassed", "playbackRotationSmokeDetail"},
                    {found.filler, "fillerSmokePassed", "fillerSmokeDetail"},
                    {found.soundboard, "soundboardSmokePassed", "soundboardSmokeDetail"},
                    {found.singerRotationMode, "singerRotationModeSmokePassed"},
                    {found.equalizer, "equalizerSmokePassed"},
                    {found.libraryExport, "libraryExportSmokePassed"},
                    {found.profile, "profileSmokePassed", "profileSmokeDetail"},
                    {found.hotkey, "hotkeySmokePassed"},
                    {found.sessionArchive, "sessionArchiveSmokePassed", "sessionArchiveSmokeDetail"},
                    {found.adminAudit, "adminAuditSmokePassed", "adminAuditSmokeDetail"},
                    {found.remoteQueueLifecycle, "remoteQueueLifecycleSmokePassed"},
                    {found.settings, "settingsSmokePassed"},
                    {found.theme, "themeSmokePassed", "themeSmokeDetail"},
                    {found.contrast, "contrastSmokePassed"}};
        for (const auto &row : rows) {
            judge(row.passedKey, row.verdict.passed);
            if (row.detailKey)
                m_report[row.detailKey] = row.verdict.detail;
        }
        note({{"contrastAudit", found.contrastAudit}});
    }

    /// A finding that decides.
    void judge(const char *key, bool passed)
    {
        m_report[key] = passed;
        recordCheck(m_verdict, passed, key);
    }
    void note(const QJsonObject &findings)
    {
        for (auto finding = findings.begin(); finding != findings.end(); ++finding)
            m_report[finding.key()] = finding.value();
    }

    const UiSurfaceReportRequest &m_request;
    const StartupOptions &m_options = m_request.options;
    const QString &m_title = m_request.surface.title;
    KestQtQuickOperatorState &m_show;
    QQuickWindow &m_window;
    WindowObjects m_objects;
    QJsonObject m_report, m_geometry;
    SelfTestCheck m_verdict;
};

} // namespace

bool runUiSurfaceReport(KestQtQuickApp &app, const UiSurfaceReportRequest &request)
{
    const QString &image = request.options.uiReport;
    const QJsonObject report = SurfaceReport(app, request).take();
    const bool written = writeJsonReportFile(image + ".json", report);
    if (!written)
        qCritical().noquote() << "Could not write" << image + ".json";
    const bool passed = written && report["ok"].toBool();
    qInfo().noquote() << (passed ? "Qt Quick UI smoke passed:" : "Qt Quick UI smoke failed:") << image;
    return passed;
}

} // namespace kest::qtquick
