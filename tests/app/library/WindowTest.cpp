// The library as the operator's window fills and uses it.
#include "SongFolder.h"
#include "library/LibraryPages.h"
#include "library/MediaIndexing.h"
#include "profiles/DjProfiles.h"
#include "shell/KestQtQuickApp.h"

#include <QDragEnterEvent>
#include <QMimeData>
#include <QQuickItem>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QTest>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;
using namespace kest::test;

namespace {

void dropFolders(QWindow *window, const QPoint &place, const QStringList &paths)
{
    QList<QUrl> urls;
    for (const QString &path : paths)
        urls.append(QUrl::fromLocalFile(path));
    QMimeData dragged;
    dragged.setUrls(urls);
    QDragEnterEvent enter(place, Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(window, &enter);
    EXPECT_TRUE(enter.isAccepted());
    QDropEvent drop(place, Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(window, &drop);
}

} // namespace

TEST(LibraryInTheWindow, DroppedFoldersJoinTheLibrary)
{
    const SongFolder folder(
        {"first/A - One.mp3", "first/A - Two.mp3", "#1 Hits/B - One.mp3", "Why?/C - One.mp3", "A%20B/D - One.mp3"});
    QQuickStyle::setStyle("Basic");
    qml_register_types_KestQtQuick();
    KestQtQuickApp program;
    KestQtQuickOperatorState &state = program.operatorState();
    state.profiles->completeStartupProfileSelection();
    ASSERT_TRUE(program.load());
    const auto comesToHold = [&](int songs) {
        return QTest::qWaitFor([&] { return state.mediaIndex->songCount() == songs; }, 20000);
    };

    auto *window = qobject_cast<QQuickWindow *>(program.operatorWindow());
    ASSERT_TRUE(QTest::qWaitForWindowExposed(window));
    dropFolders(window, {window->width() / 2, window->height() / 2}, {folder.filePath("first")});
    ASSERT_TRUE(comesToHold(2)) << state.property("status").toString().toStdString();

    state.libraryPages->showLibraryDialog();
    auto *library = window->findChild<QObject *>("libraryDialogLoader")->property("item").value<QQuickWindow *>();
    ASSERT_TRUE(library && QTest::qWaitForWindowExposed(library));
    QMetaObject::invokeMethod(library, "showToolsTab");
    const auto *targets = library->findChild<QQuickItem *>("mediaSourceDropArea");
    ASSERT_TRUE(QTest::qWaitFor([&] { return targets->height() > 100; }));
    dropFolders(library, targets->mapToScene({50, 50}).toPoint(),
                {folder.filePath("#1 Hits"), folder.filePath("Why?"), folder.filePath("A%20B")});
    EXPECT_TRUE(comesToHold(5)) << state.property("status").toString().toStdString();
}
