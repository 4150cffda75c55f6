import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "SingerInitial.js" as SingerInitial

/// A singer of the venue, to be clicked or carried into the rotation.
HoverRow {
    id: shelfRow

    required property int index
    required property var login
    required property bool menuOpen

    readonly property bool alreadyInRotation: login.inRotation === true
    readonly property string dragKind: alreadyInRotation ? "blockedVenueSinger" : "venueSinger"
    readonly property string dragSingerName: login.name ?? ""
    readonly property bool dragActive: rowMouse.dragActive

    signal addRequested()
    signal menuRequested(point point)

    objectName: "venueSingerRow" + index
    height: KestThemeLibrary.scaled(60)
    radius: 6
    rowIndex: index
    evenColor: operatorState.raisedColor
    oddColor: operatorState.surfaceColor
    opacity: dragActive ? 0.62 : 1

    RowLayout {
        anchors { fill: parent; margins: 8 }
        spacing: 8

        Rectangle {
            Layout.preferredWidth: KestThemeLibrary.scaled(34)
            Layout.preferredHeight: KestThemeLibrary.scaled(34)
            radius: 6
            color: shelfRow.login.venueRegular ? "#197a45" : operatorState.accentColor

            ThemeText {
                anchors.centerIn: parent
                text: SingerInitial.initial(shelfRow.dragSingerName)
                color: "#ffffff"
                font { pixelSize: KestThemeLibrary.scaled(15); bold: true }
            }
        }
        ColumnLayout {
            spacing: 2

            RowLayout {
                spacing: 6

                ThemeText {
                    Layout.fillWidth: true
                    text: shelfRow.dragSingerName
                    color: operatorState.textPrimaryColor
                    font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
                    elide: Text.ElideRight
                }
                ThemeText {
                    visible: shelfRow.login.venueRegular === true
                    text: "Regular"
                    color: KestThemeLibrary.themeTextColor("#63d471")
                    font { pixelSize: KestThemeLibrary.scaled(10); bold: true }
                }
            }
            ThemeText {
                Layout.fillWidth: true
                text: shelfRow.login.tagText || (shelfRow.login.hasCode ? "Remote code set" : "Code not set")
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(11)
                elide: Text.ElideRight
            }
        }
        VenueSingerButton {
            Layout.preferredWidth: KestThemeLibrary.scaled(32)
            commandText: "Add"
            commandIcon: "+"
            enabled: !shelfRow.alreadyInRotation
            opacity: enabled ? 1 : 0.35
            onClicked: shelfRow.addRequested()
        }
    }
    DraggableRow {
        id: rowMouse

        property bool wasCarried: false

        anchors { fill: parent; rightMargin: 42 }
        row: shelfRow
        dragKeys: shelfRow.alreadyInRotation ? [] : ["kest/venue-singer"]
        dropAction: Qt.CopyAction
        draggable: !shelfRow.alreadyInRotation
        cursorShape: shelfRow.alreadyInRotation ? Qt.ForbiddenCursor : dragActive ? Qt.ClosedHandCursor : Qt.OpenHandCursor
        onDragActiveChanged: wasCarried = true
        onPressed: mouse => {
            wasCarried = false
            if (mouse.button === Qt.RightButton)
                shelfRow.menuRequested(Qt.point(mouse.x, mouse.y))
        }
        onClicked: mouse => {
            if (mouse.button === Qt.LeftButton && draggable && !wasCarried)
                shelfRow.addRequested()
        }
    }
    ToolTip {
        id: duplicateTip

        text: "Already in Singers"
        visible: shelfRow.alreadyInRotation && shelfRow.rowHovered && !shelfRow.menuOpen
        delay: 250
        timeout: 2200
        contentItem: ThemeText {
            text: duplicateTip.text
            color: operatorState.textPrimaryColor
            font.pixelSize: KestThemeLibrary.scaled(12)
        }
        background: Rectangle {
            radius: 6
            color: operatorState.raisedColor
            border.color: KestThemeLibrary.themeTextColor("#ffcc66")
        }
    }
}
