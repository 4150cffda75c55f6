pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

ListView {
    id: chapterList

    required property int selectedChapter
    required property int fontSize

    signal chapterRequested(int index)

    clip: true
    spacing: 4
    boundsBehavior: Flickable.StopAtBounds
    activeFocusOnTab: true
    keyNavigationEnabled: false
    highlightMoveDuration: 0
    ScrollBar.vertical: ScrollBar { policy: size < 1 ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }
    Accessible.role: Accessible.List
    Accessible.name: "Help chapters"

    onSelectedChapterChanged: currentIndex = selectedChapter
    Keys.onPressed: event => AccessibleListKeys.handleNavigation(chapterList, event, { select: chapterRequested, extend: chapterRequested })

    delegate: HoverRow {
        id: chapterDelegate

        required property int index
        required property var modelData

        width: chapterList.width
        height: Math.max(42, chapterTitle.implicitHeight + 20)
        radius: 6
        rowIndex: index
        selected: ListView.isCurrentItem
        transparentOddRows: true
        evenColor: "transparent"
        Accessible.role: Accessible.ListItem
        Accessible.name: modelData.title

        ThemeText {
            id: chapterTitle

            anchors { left: parent.left; right: parent.right; margins: 10; verticalCenter: parent.verticalCenter }
            text: chapterDelegate.modelData.title
            // A row without a face of its own lies on the sunken surface.
            color: operatorState.surfaceTextColor(chapterDelegate.faceColor.a > 0 ? chapterDelegate.faceColor : operatorState.sunkenSurfaceColor)
            font { bold: chapterDelegate.selected; pixelSize: chapterList.fontSize }
            wrapMode: Text.Wrap
        }
        MouseArea {
            anchors.fill: parent
            cursorShape: Qt.PointingHandCursor
            ToolTip.delay: 700
            ToolTip.text: chapterDelegate.modelData.summary
            ToolTip.visible: chapterDelegate.rowHovered
            onClicked: {
                chapterList.forceActiveFocus()
                chapterList.chapterRequested(chapterDelegate.index)
            }
        }
    }
}
