pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Chooses what the playback surfaces show.
RowLayout {
    id: tabs

    property string namePrefix: ""

    component Tab: PlaybackHeaderButton {
        property string tabName

        objectName: tabs.namePrefix && tabs.namePrefix + tabName
        commandLabelMode: "text"
        tabStyle: true
    }

    Tab {
        tabName: "PreviewTab"
        baseWidth: 104
        commandText: "Preview"
        selected: !operatorState.equalizerVisible && !operatorState.remoteRequestsVisible
        helpText: KestHelpLibrary.tip("previewTab")
        onClicked: operatorState.showLyrics()
    }
    Tab {
        tabName: "EqTab"
        baseWidth: 78
        commandText: "EQ"
        selected: operatorState.equalizerVisible && !operatorState.remoteRequestsVisible
        helpText: KestHelpLibrary.tip("eqTab")
        onClicked: operatorState.showEqualizer()
    }
    Tab {
        tabName: "RemoteTab"
        baseWidth: 90
        commandText: "Remote"
        selected: operatorState.remoteRequestsVisible
        helpText: KestHelpLibrary.tip("remoteTab")
        onClicked: operatorState.showRemoteRequests()
    }
}
