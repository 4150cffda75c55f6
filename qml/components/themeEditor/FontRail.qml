pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The fonts that the theme resolves to, and all that are installed, each in its own letters.
SampleFrame {
    id: rail

    readonly property var roles: [{ role: "Body", family: KestThemeLibrary.bodyFont }, { role: "Title", family: KestThemeLibrary.titleFont },
                                  { role: "Mono", family: KestThemeLibrary.monospaceFont }]

    margins: 14

    SampleText { text: "Fonts"; font { pixelSize: KestThemeLibrary.sectionTitlePixelSize; bold: true } }
    SampleText { text: "Resolved roles"; quiet: true; font.pixelSize: KestThemeLibrary.captionPixelSize }
    Repeater {
        model: rail.roles

        SampleFrame {
            id: resolved

            required property var modelData

            leastHeight: 42
            margins: 6
            radius: 6
            color: operatorState.sunkenSurfaceColor

            RowLayout {
                Layout.leftMargin: 4
                spacing: 8

                SampleText {
                    Layout.fillWidth: false
                    Layout.preferredWidth: Math.max(42, 2.8 * font.pixelSize)
                    text: resolved.modelData.role
                    quiet: true
                    font { pixelSize: KestThemeLibrary.captionPixelSize; bold: true }
                }
                SampleText { text: resolved.modelData.family; font.family: resolved.modelData.family }
            }
        }
    }
    Rectangle { Layout.fillWidth: true; Layout.preferredHeight: 2; color: operatorState.borderColor; opacity: 0.8 }
    SampleText { text: "Installed fonts"; quiet: true; font.pixelSize: KestThemeLibrary.captionPixelSize }
    ListView {
        id: fontList

        objectName: "installedFonts"
        Layout.fillWidth: true
        Layout.fillHeight: true
        clip: true
        spacing: 4
        model: KestThemeLibrary.availableFonts
        ScrollBar.vertical: ScrollBar {}

        delegate: Rectangle {
            id: installed

            required property string modelData
            readonly property bool activeFont: rail.roles.some(role => role.family === modelData)

            width: fontList.width - 8
            height: Math.max(30, KestThemeLibrary.captionPixelSize + 12)
            radius: 5
            color: activeFont ? operatorState.selectionColor : "transparent"
            border { width: activeFont ? 1 : 0; color: operatorState.accentColor }

            SampleText {
                anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
                text: installed.modelData
                color: installed.activeFont ? operatorState.surfaceTextColor(installed.color) : operatorState.textPrimaryColor
                font { family: installed.modelData; pixelSize: KestThemeLibrary.captionPixelSize }
            }
        }
    }
}
