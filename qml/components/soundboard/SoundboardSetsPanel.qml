pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The saved sets, and the name of the one that is shown.
Rectangle {
    id: panel

    required property SoundboardEditor editor
    readonly property int setIndex: editor.board.setIndex
    readonly property int setCount: editor.board.sets.length

    color: operatorState.raisedColor
    onSetIndexChanged: setList.currentIndex = setIndex

    component Caption: ThemeText {
        Layout.fillWidth: true
        color: operatorState.textPrimaryColor
        font.pixelSize: KestThemeLibrary.labelPixelSize
    }

    Connections {
        target: panel.editor
        function onSetNameFocusRequested() {
            setName.forceActiveFocus()
            setName.selectAll()
        }
    }
    ColumnLayout {
        anchors { fill: parent; margins: 10 }

        Caption { text: "Sets"; font.bold: true }
        ListView {
            id: setList

            objectName: "soundboardSetList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            model: panel.setCount // The rows stay while their names change.
            clip: true
            cacheBuffer: Math.max(240, 2 * height)
            activeFocusOnTab: true
            keyNavigationEnabled: false
            ScrollBar.vertical: ScrollBar {}
            onCountChanged: currentIndex = panel.setIndex
            Keys.onPressed: event => AccessibleListKeys.handleNavigation(setList, event, { select: index => panel.editor.selectSet(index) })
            delegate: HoverRow {
                id: row

                required property int index

                objectName: "soundboardSet" + index
                width: setList.width
                height: KestThemeLibrary.scaled(38)
                rowIndex: index
                transparentOddRows: true
                selected: index === panel.setIndex
                current: ListView.isCurrentItem && setList.activeFocus

                Caption {
                    anchors { fill: parent; margins: 8 }
                    text: panel.editor.board.sets[row.index] ?? ""
                    verticalAlignment: Text.AlignVCenter
                    elide: Text.ElideRight
                }
                MouseArea {
                    anchors.fill: parent
                    acceptedButtons: Qt.LeftButton | Qt.RightButton
                    onClicked: mouse => {
                        panel.editor.selectSet(row.index)
                        if (mouse.button === Qt.RightButton && row.selected)
                            setMenu.popup()
                    }
                }
            }
        }
        Caption { text: "Set name" }
        OperatorTextField {
            id: setName

            objectName: "soundboardSetName"
            Layout.fillWidth: true
            text: panel.editor.setName
            placeholderText: "e.g. Disco, Audience Reactions, Sci-Fi"
            helpText: "Name this soundboard set."
            onTextEdited: panel.editor.setName = text
            onAccepted: panel.editor.saveSet()
        }
        RowLayout {
            OperatorButton { objectName: "soundboardNewSet"; Layout.fillWidth: true; text: "New set"; enabled: !panel.editor.unsavedChanges; onClicked: panel.editor.createSet() }
            OperatorButton { objectName: "soundboardSaveSet"; Layout.fillWidth: true; text: "Save set"; onClicked: panel.editor.saveSet() }
        }
        OperatorButton {
            objectName: "soundboardDiscard"
            Layout.fillWidth: true
            visible: panel.editor.unsavedChanges
            text: "Discard changes"
            onClicked: panel.editor.discardChanges()
        }
        Caption {
            text: panel.editor.unsavedChanges ? "Unsaved changes. Save or discard before switching sets." : "Right-click a set for actions."
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.smallPixelSize
            wrapMode: Text.WordWrap
        }
    }
    OperatorContextMenu {
        id: setMenu

        // Later: the closing menu hands the focus back first.
        MenuItem { text: "New set"; enabled: !panel.editor.unsavedChanges; onTriggered: Qt.callLater(panel.editor.createSet) }
        MenuItem { text: "Rename set"; onTriggered: Qt.callLater(panel.editor.setNameFocusRequested) }
        MenuItem { text: "Save set"; onTriggered: panel.editor.saveSet() }
        MenuItem { text: "Discard changes"; enabled: panel.editor.unsavedChanges; onTriggered: panel.editor.discardChanges() }
    }
}
