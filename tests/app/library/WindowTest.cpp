// The library as the operator's window fills and uses it.
#include "SongFolder.h"
#include "library/MediaIndexing.h"
#include "profiles/DjProfiles.h"
#include "shell/KestQtQuickApp.h"

#include <QDragEnterEvent>
#include <QMimeData>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QTest>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;
using namespace kest::test;

TEST(LibraryInTheWindow, AFolderDroppedOnItJoinsTheLibrary)
{
    const SongFolder folder({"A - One.mp3", "A - Two.mp3"});
    QQuickStyle::setStyle("Basic");
    qml_register_types_KestQtQuick();
    KestQtQuickApp program;
    program.operatorState().profiles->completeStartupProfileSelection();
    ASSERT_TRUE(program.load());
    auto *window = qobject_cast<QQuickWindow *>(program.operatorWindow());
    ASSERT_TRUE(QTest::qWaitForWindowExposed(window));

    QMimeData dragged;
    dragged.setUrls({QUrl::fromLocalFile(folder.path())});
    const QPoint middle(window->width() / 2, window->height() / 2);
    QDragEnterEvent enter(middle, Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(window, &enter);
    EXPECT_TRUE(enter.isAccepted());
    QDropEvent drop(middle, Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(window, &drop);
    EXPECT_TRUE(QTest::qWaitFor([&] { return program.operatorState().mediaIndex->songCount() == 2; }, 20000))
        << program.operatorState().property("status").toString().toStdString();
}
