// The song search and the library window, with pointer and keys.
#include "library/LibraryPages.h"
#include "library/MediaPreflight.h"
#include "library/Mp3Tags.h"
#include "library/SongSearch.h"
#include "recovery/EventRecovery.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "selftest/Scenarios.h"
#include "selftest/SyntheticInput.h"
#include "selftest/Workflow.h"

#include <QDir>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

const QString libraryTitle = u"Kest Library"_s;

QVariant valueOf(Workflow &night, const QString &name, const char *property, const QVariant &missing = {})
{
    const QQuickItem *item = night.quickItem(name);
    return item ? item->property(property) : missing;
}

void typeQuery(Workflow &night, const QString &text)
{
    if (QQuickItem *field = night.awaitItem("librarySearchField"))
        field->setProperty("text", text);
}

void focusItem(Workflow &night, const QString &name)
{
    if (QQuickItem *item = night.awaitItem(name))
        item->forceActiveFocus();
}

void captureLibrary(Workflow &night, const QString &label)
{
    if (const QQuickItem *field = night.quickItem("librarySearchField"))
        night.savePicture(field->window(), label);
}

/// A new file in the folder of the clips.
QString besideClips(const NightClips &clips, const QString &fileName)
{
    const QString path = QFileInfo(clips.shortClip).dir().filePath(fileName);
    QFile::remove(path);
    return path;
}

QString copyOfShortClip(const NightClips &clips, const QString &fileName)
{
    const QString path = besideClips(clips, fileName);
    QFile::copy(clips.shortClip, path);
    return path;
}

// --- Both places to search -------------------------------------------------------------------------------------------

QJsonObject observeSearches(Workflow &night)
{
    const QQuickItem *list = night.quickItem("libraryResultsList");
    const QQuickItem *paging = night.quickItem("libraryPagination");
    const auto flag = [&](const QString &name, const char *property) {
        return valueOf(night, name, property).toBool();
    };
    return {
        {"rowContextVisible", flag("libraryRowContextMenu", "visible")},
        {"filtersVisible", flag("songSearchFilters", "visible")},
        {"activeFilters", valueOf(night, "searchOverlay", "activeFilterCount", -1).toInt()},
        {"filterLabel", valueOf(night, "songSearchFiltersToggle", "text").toString()},
        {"libraryQuery", valueOf(night, "librarySearchField", "text").toString()},
        {"clearVisible", flag("librarySearchClear", "visible")},
        {"libraryFocused", flag("librarySearchField", "activeFocus")},
        {"providerColumnVisible", flag("libraryResultsList", "providerColumnVisible")},
        {"preflightColumnVisible", flag("libraryResultsList", "preflightColumnVisible")},
        {"selectedLibraryRows", list ? list->property("selectedRows").toList().size() : -1},
        {"paginationBelowTable",
         list && paging && list->mapToScene({0, list->height()}).y() <= paging->mapToScene({}).y()},
    };
}

void closeQuickSearch(Workflow &night)
{
    if (QQuickItem *overlay = night.quickItem("searchOverlay"))
        QMetaObject::invokeMethod(overlay, "closeOverlay");
}

void addQuickSearchSteps(Workflow &night)
{
    const auto open = [&night] {
        if (QQuickItem *overlay = night.quickItem("searchOverlay"))
            QMetaObject::invokeMethod(overlay, "openWithText", QVariant(u"a"_s));
    };
    const auto toggleFilters = [&night] { night.clickItem("songSearchFiltersToggle"); };
    night.addStep("Open compact quick search",
                  {{"searchOverlay", true}, {"filtersVisible", false}, {"activeFilters", 0}}, open);
    night.addStep("Expand filters with the disclosure", {{"filtersVisible", true}}, toggleFilters).holdMs = 150;
    night.addStep("Choose Title with keyboard activation", {{"activeFilters", 1}}, [&night] {
        focusItem(night, "songSearchFieldFilter");
        night.sendKey(Qt::Key_Space, " ");
    });
    night.addStep("Collapse and retain the active count", {{"filtersVisible", false}, {"filterLabel", "▸ Filters (1)"}},
                  toggleFilters);
    night.addStep("Capture compact filtered search", {}, [&night] { night.saveScreenshot(".compact"); });
    night.addStep("Reopen with restrictions still visible in count", {{"filtersVisible", false}, {"activeFilters", 1}},
                  [&night, open] {
                      closeQuickSearch(night);
                      open();
                  });
    night.addStep("Expand and capture all filter controls", {{"filtersVisible", true}}, toggleFilters).holdMs = 150;
    night.addStep("Capture expanded search", {}, [&night] { night.saveScreenshot(".expanded"); });
}

void addLibrarySearchSteps(Workflow &night)
{
    night.addStep(
        "Open Library and search as text changes",
        {{"libraryDialogVisible", true}, {"libraryQuery", "a"}, {"clearVisible", true}, {"minLibraryRows", 1}},
        [&night] {
            closeQuickSearch(night);
            night.operatorState.libraryPages->showLibraryDialog();
            typeQuery(night, "a");
        });
    night.addStep("Enter retains immediate Library search", {{"libraryQuery", "a"}, {"minLibraryRows", 1}},
                  [&night] { night.sendKeyToWindow(libraryTitle, Qt::Key_Return); });
    night.addStep("Capture the inline clear control", {}, [&night] { captureLibrary(night, ".library-query"); });
    night.addStep("Clear through the embedded pointer control",
                  {{"libraryQuery", ""}, {"clearVisible", false}, {"libraryFocused", true}, {"minLibraryRows", 1}},
                  [&night] {
                      if (const QQuickItem *clear = night.awaitItem("librarySearchClear"); clear && clear->window()) {
                          night.activate(clear->window());
                          clickAt(*clear->window(), clear->mapToScene(clear->boundingRect().center()));
                      }
                  });
    night.addStep("Capture dense Library with empty metadata hidden",
                  {{"providerColumnVisible", false}, {"preflightColumnVisible", false}, {"paginationBelowTable", true}},
                  [&night] { captureLibrary(night, ".library"); });
}

void addLibraryRowSteps(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    night.addStep("Right-click a real Library row", {{"rowContextVisible", true}}, [&night] {
        if (const QQuickItem *row = night.awaitItem("libraryResultRow0"); row && row->window())
            clickAt(*row->window(), row->mapToScene({100, row->height() / 2}), Qt::RightButton);
    });
    night.addStep("Capture the actual row context menu", {{"rowContextVisible", true}},
                  [&night] { captureLibrary(night, ".library-context"); });
    night.addStep("Escape dismisses the row menu", {{"rowContextVisible", false}},
                  [&night] { night.sendKeyToWindow(libraryTitle, Qt::Key_Escape); });
    night.addStep("Keyboard selection still covers the current page", {{"selectedLibraryRows", 3}}, [&night] {
        focusItem(night, "libraryResultsList");
        night.sendKeyToWindow(libraryTitle, Qt::Key_A, "a", Qt::ControlModifier);
    });
    night.addStep(
        "Provider column reappears for real provider data", {{"providerColumnVisible", true}}, [&night, &show, clips] {
            show.queueing->addSongsToSinger({copyOfShortClip(clips, "Density Artist - Density Test [SC].mp3")},
                                            show.rotation->selectedSingerIndex());
            typeQuery(night, "");
            show.libraryPages->searchLibraryPage("", true);
        });
    night.addStep("Preflight column reappears after media checks", {{"preflightColumnVisible", true}},
                  [&show] { show.preflight->runMediaPreflight(); });
    night.addStep("Capture populated metadata columns", {}, [&night] { captureLibrary(night, ".library-metadata"); });
    night.addStep("Empty results hide metadata columns again",
                  {{"libraryRows", 0}, {"providerColumnVisible", false}, {"preflightColumnVisible", false}},
                  [&night] { typeQuery(night, "zzzz-no-matching-library-song"); });
}

// --- Where a song's provider comes from ------------------------------------------------------------------------------

QByteArray synchsafe(qsizetype size)
{
    QByteArray bytes;
    for (int shift = 21; shift >= 0; shift -= 7)
        bytes.append(char(size >> shift & 0x7F));
    return bytes;
}

/// The short clip behind an ID3v2.4 tag that names the provider SBI.
QString shortClipWithProviderTag(const NightClips &clips, const QString &fileName)
{
    const QByteArray body = "\x03KARAOKE_PROVIDER\0SBI"_ba;
    const QByteArray frame = "TXXX" + synchsafe(body.size()) + QByteArray(2, 0) + body;
    QFile clip(clips.shortClip);
    QFile tagged(besideClips(clips, fileName));
    if (clip.open(QIODevice::ReadOnly) && tagged.open(QIODevice::WriteOnly))
        tagged.write(QByteArray::fromHex("494433040000") + synchsafe(frame.size()) + frame +
                     clip.readAll().mid(readFileEditorTag(clips.shortClip).audioOffset));
    return tagged.fileName();
}

QStringList providersOf(const QVariantList &rows)
{
    QStringList providers;
    for (const QVariant &row : rows)
        providers.append(row.toMap().value(u"provider"_s).toString());
    return providers;
}

QJsonObject observeProviders(KestQtQuickOperatorState &show)
{
    const QStringList queued = providersOf(show.queue->selectedSingerQueueRows());
    const QStringList found = providersOf(show.libraryPages->libraryRows());
    return {{"providerQueueReadback", queued.contains(u"SBI") && queued.contains(u"SC") && queued.contains(u"")},
            {"providerFilter", show.songSearch->libraryProviderFilter()},
            {"providerResultCount", found.size()},
            {"providerResult", found.value(0)}};
}

QJsonObject oneSong(const QString &filter, const QString &provider)
{
    return {{"providerFilter", filter}, {"providerResultCount", 1}, {"providerResult", provider}};
}

} // namespace

void searchPolish(Workflow &night, const NightClips &clips)
{
    night.extraObserver = [&night] { return observeSearches(night); };
    addQuickSearchSteps(night);
    addLibrarySearchSteps(night);
    addLibraryRowSteps(night, clips);
}

void karaokeProvider(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    const QString query = u"Provider Test"_s;
    const QString meta = shortClipWithProviderTag(clips, "Provider Artist - Provider Test Meta [SF].mp3");
    const QString named = copyOfShortClip(clips, "Provider Artist - Provider Test Filename [SC].mp3");
    const QString unknown = copyOfShortClip(clips, "Provider Artist - Provider Test Unknown.mp3");
    const auto filter = [&show, query](const QString &code) {
        show.songSearch->setSongSearchProviderFilter(code, query);
    };

    night.extraObserver = [&show] { return observeProviders(show); };
    night.addStep("Create provider fixture singer", {},
                  [&show] { show.rotation->addSinger("Provider fixture singer"); });
    night.addStep("Read metadata before queueing, preserving filename fallback", {{"providerQueueReadback", true}},
                  [&show, meta, named, unknown] {
                      show.queueing->addSongsToSinger({meta, named, unknown}, show.rotation->selectedSingerIndex());
                  });
    night.addStep("Show searchable provider column", {{"providerResultCount", 3}, {"libraryDialogVisible", true}},
                  [&night, &show, query] {
                      show.libraryPages->showLibraryDialog();
                      typeQuery(night, query);
                      show.libraryPages->searchLibraryPage(query, true);
                  });
    night.addStep("Choose three-character provider through the QML control", oneSong("SBI", "SBI"), [&night] {
        constexpr int sbi = 6;
        if (QQuickItem *choice = night.awaitItem("libraryProviderFilter")) {
            choice->setProperty("currentIndex", sbi);
            QMetaObject::invokeMethod(choice, "activated", sbi);
        }
    });
    night.addStep("Capture provider-filtered Library", {}, [&night] { captureLibrary(night, ".library"); });
    night.addStep("Keep filename providers distinct", oneSong("SC", "SC"), [filter] { filter("SC"); });
    night.addStep("Find only unknown providers", oneSong("?", ""), [filter] { filter("?"); });
    night.addStep("Restore All providers and verify picker results", {{"providerFilter", ""}, {"searchResults", 3}},
                  [&show, filter, query] {
                      filter("");
                      show.libraryPages->hideLibraryDialog();
                      show.songSearch->searchLibrary(query);
                      show.recovery->saveEventRecovery();
                  });
}

} // namespace kest::qtquick
