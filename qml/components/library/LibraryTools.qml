import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The library's second tab: where the songs come from, and what can be made of the whole collection.
ColumnLayout {
    id: tools

    required property color panelColor
    readonly property bool choosing: folderStrip.choosing || toolStrip.choosing

    function focusField() {
        folderStrip.focusField()
    }

    spacing: 12

    MediaFolderStrip {
        id: folderStrip

        Layout.fillWidth: true
        color: tools.panelColor
    }
    PaneSplitView {
        Layout.fillWidth: true
        Layout.fillHeight: true

        MediaTargets {
            SplitView.preferredWidth: Math.max(360, leastWidth)
            SplitView.minimumWidth: 280
            color: tools.panelColor
            onBrowsedFolderRequested: operatorState.library.addMediaFolderSource(browser.folderUrl)
        }
        FolderBrowser {
            id: browser

            SplitView.fillWidth: true
            SplitView.minimumWidth: 360
            color: tools.panelColor
        }
    }
    LibraryToolStrip {
        id: toolStrip

        Layout.fillWidth: true
        color: tools.panelColor
    }
}
