pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "ThemeEditorRules.js" as Rules

/// Reshapes the running theme. Every control writes straight to the operator state; there is nothing to apply.
Rectangle {
    id: root

    property bool fullscreen: false
    property real openWidth: width ///< Its content keeps this width while it slides, and is not laid out for every frame.

    readonly property var activePreset: KestThemeLibrary.definition
    readonly property var tokenColors: {
        const custom = operatorState.themePreset === "custom" ? operatorState.customSkinColors : {}, colors = {}
        Rules.paletteTokens.forEach(token => colors[token] = Rules.tokenColor(token, custom, KestThemeLibrary.activeSkin))
        return colors
    }
    readonly property color textColor: operatorState.surfaceTextColor(operatorState.surfaceColor)

    signal closeRequested()
    signal fullscreenRequested()

    function importDroppedSkin(drop: var) {
        const skin = Array.from(drop.urls ?? []).find(Rules.isClassicWinampSkinUrl)
        if (skin === undefined)
            return
        operatorState.importClassicWinampSkin(skin)
        drop.accept(Qt.CopyAction) // a file manager deletes what it believes was moved
    }

    component Divider: Rectangle { Layout.fillWidth: true; Layout.preferredHeight: 1; color: operatorState.canvasColor }
    component FooterButton: OperatorButton {
        Layout.fillWidth: true
        Layout.maximumWidth: Math.max(78, implicitWidth)
        leftPadding: 0
        font.pixelSize: Math.min(KestThemeLibrary.buttonPixelSize, Math.max(12, root.openWidth / 17))
        outlined: true
    }

    objectName: "themeEditorDrawer"
    color: operatorState.surfaceColor
    clip: true

    ThemeMaterial { anchors.fill: parent; materialLayer: "raised"; rail: 6; drawTrim: false; cacheLayer: true }
    MouseArea { anchors.fill: parent; hoverEnabled: true; acceptedButtons: Qt.AllButtons } // nothing reaches the workspace beneath

    ColumnLayout {
        x: Math.min(0, root.width - width)
        width: root.openWidth
        height: root.height
        spacing: 0

        RowLayout {
            Layout.minimumHeight: 58
            Layout.fillHeight: false
            Layout.leftMargin: 12
            Layout.rightMargin: 8
            spacing: 8

            ColumnLayout {
                Layout.topMargin: 6
                Layout.bottomMargin: 6
                spacing: 1

                ThemeText {
                    Layout.fillWidth: true
                    text: "Theme Editor"
                    color: root.textColor
                    font { pixelSize: KestThemeLibrary.sectionTitlePixelSize; bold: true }
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 14
                    elide: Text.ElideRight
                }
                ThemeText {
                    Layout.fillWidth: true
                    text: (root.activePreset.name || Rules.titleCase(operatorState.themePreset)) + "  Ctrl+T"
                    color: root.textColor
                    font.pixelSize: KestThemeLibrary.captionPixelSize
                    elide: Text.ElideRight
                }
            }
            OperatorButton {
                id: fullscreenButton

                Layout.preferredWidth: 40
                helpText: root.fullscreen ? "Restore theme editor" : "Fullscreen theme editor"
                onClicked: root.fullscreenRequested()

                FullscreenChevron {
                    anchors.centerIn: parent
                    width: 18
                    height: 18
                    exitFullscreen: root.fullscreen
                    color: fullscreenButton.faceTextColor
                }
            }
            OperatorButton { Layout.preferredWidth: 34; text: "x"; helpText: "Close theme editor"; onClicked: root.closeRequested() }
        }
        Divider {}
        OperatorScrollView {
            id: scroller

            readonly property Item focused: activeFocus ? Window.activeFocusItem : null

            objectName: "themeEditorScroller"
            Layout.fillWidth: true
            Layout.fillHeight: true
            onFocusedChanged: reveal(focused)

            ColumnLayout {
                width: scroller.availableWidth
                spacing: 12

                ThemeColorSections { Layout.fillWidth: true; tokenColors: root.tokenColors }
                ThemeFinishSections { Layout.fillWidth: true }
                EditorSection {
                    Layout.bottomMargin: 20
                    title: "Geometry Preview"

                    GeometryPreview { Layout.fillWidth: true; tokenColors: root.tokenColors }
                }
            }
        }
        Divider {}
        RowLayout {
            Layout.preferredHeight: 54
            Layout.fillHeight: false
            Layout.leftMargin: 10
            Layout.rightMargin: 10
            spacing: 4

            FooterButton { text: "Reset"; onClicked: operatorState.resetThemeMaterialOverrides() }
            FooterButton {
                text: "Default"
                onClicked: {
                    operatorState.resetCustomSkin()
                    operatorState.resetThemeMaterialOverrides()
                }
            }
            Item { Layout.fillWidth: true }
            FooterButton { text: "Save"; selected: true; onClicked: operatorState.saveThemeEditorSettings() }
            FooterButton { text: "Done"; onClicked: root.closeRequested() }
        }
    }

    FileDropArea {
        id: winampSkinDropArea

        anchors.fill: parent
        onPositionChanged: drag => drag.accept(Qt.CopyAction)
        onDropped: drop => root.importDroppedSkin(drop)
    }
    Rectangle {
        anchors.fill: parent
        visible: winampSkinDropArea.containsDrag
        color: "#66111111"
        border { width: 2; color: operatorState.accentColor }

        Rectangle { anchors { fill: dropHint; margins: -12 } radius: 8; color: operatorState.accentColor }
        ThemeText {
            id: dropHint

            anchors.centerIn: parent
            text: "Drop Winamp skin"
            color: operatorState.surfaceTextColor(operatorState.accentColor)
            font { pixelSize: KestThemeLibrary.titlePixelSize; bold: true }
        }
    }
}
