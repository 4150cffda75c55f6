pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The guide: its chapters on the left, one of them on the right.
OperatorDialogWindow {
    id: helpWindow

    property int selectedChapter: 0
    property int selectedSection: -1 ///< highlighted; -1 for none
    property int fontSizeOffset: 0
    readonly property int helpBaseFontSize: KestThemeLibrary.scaled(15 + fontSizeOffset)
    readonly property var chapters: KestHelpLibrary.chapters
    readonly property var activeChapter: chapters[selectedChapter] ?? ({ title: "", summary: "", sections: [] })

    function showTopic(chapterIndex, sectionIndex) {
        selectedChapter = Math.max(0, Math.min(chapterIndex, chapters.length - 1))
        selectedSection = sectionIndex ?? -1
        visible = true
        Qt.callLater(comeForwardAtTop)
    }
    function comeForwardAtTop() {
        raise()
        requestActivate()
        contentScroll.contentItem.contentY = 0
    }

    component SizeButton: OperatorButton {
        Layout.preferredWidth: 32
        Layout.fillHeight: true
        borderless: true
    }
    component PageText: ThemeText {
        width: page.width
        wrapMode: Text.WordWrap
    }

    objectName: "helpWindow"
    title: "Kest Help"
    width: Math.min(1080, Screen.desktopAvailableWidth - 80)
    height: Math.min(720, Screen.desktopAvailableHeight - 80)
    minimumWidth: 760
    minimumHeight: 520
    onDismissRequested: visible = false

    ColumnLayout {
        anchors { fill: parent; margins: helpWindow.dialogMargin }
        spacing: 10

        DialogHeader {
            title: helpWindow.title
            onCloseRequested: helpWindow.dismissRequested()
            actions: OperatorSurface {
                Layout.preferredWidth: 126
                Layout.preferredHeight: 34
                tone: "sunken"
                cornerRadius: 17
                drawTrim: true

                RowLayout {
                    anchors { fill: parent; margins: 3 }
                    spacing: 3

                    SizeButton {
                        text: "-"
                        helpText: "Make Help text smaller."
                        enabled: helpWindow.fontSizeOffset > -3
                        onClicked: --helpWindow.fontSizeOffset
                    }
                    ThemeText {
                        Layout.fillWidth: true
                        text: "Text"
                        color: operatorState.textSecondaryColor
                        font.pixelSize: KestThemeLibrary.scaled(12)
                        horizontalAlignment: Text.AlignHCenter
                    }
                    SizeButton {
                        text: "+"
                        helpText: "Make Help text larger."
                        enabled: helpWindow.fontSizeOffset < 8
                        onClicked: ++helpWindow.fontSizeOffset
                    }
                }
            }
        }
        RowLayout {
            spacing: 12

            OperatorSurface {
                Layout.preferredWidth: Math.max(170, helpWindow.width * 0.2)
                Layout.fillHeight: true
                tone: "sunken"
                cornerRadius: 8
                drawTrim: true

                HelpChapterList {
                    anchors { fill: parent; margins: 8 }
                    focus: true
                    model: helpWindow.chapters
                    selectedChapter: helpWindow.selectedChapter
                    fontSize: helpWindow.helpBaseFontSize
                    onChapterRequested: index => {
                        helpWindow.selectedChapter = index
                        helpWindow.selectedSection = -1
                    }
                }
            }
            OperatorSurface {
                Layout.fillWidth: true
                Layout.fillHeight: true
                cornerRadius: 8
                drawTrim: true

                OperatorScrollView {
                    id: contentScroll

                    anchors { fill: parent; margins: 18; rightMargin: 4 }
                    rightPadding: 14
                    contentHeight: page.height
                    activeFocusOnTab: true

                    Column {
                        id: page

                        width: Math.max(320, contentScroll.availableWidth)
                        spacing: 14

                        PageText {
                            text: helpWindow.activeChapter.title
                            color: operatorState.textPrimaryColor
                            font { bold: true; pixelSize: helpWindow.helpBaseFontSize + 12 }
                        }
                        PageText {
                            text: helpWindow.activeChapter.summary
                            color: operatorState.textSecondaryColor
                            font.pixelSize: helpWindow.helpBaseFontSize + 2
                        }
                        Repeater {
                            model: helpWindow.activeChapter.sections

                            HelpSectionCard {
                                required property int index
                                required property var modelData

                                width: page.width
                                section: modelData
                                selected: index === helpWindow.selectedSection
                                fontSize: helpWindow.helpBaseFontSize
                            }
                        }
                    }
                }
            }
        }
    }
}
