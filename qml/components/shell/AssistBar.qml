import QtQuick

/// The row above the transport: the Tonight bar, the function keys, or nothing.
Column {
    id: bar

    required property string mode ///< "tonight", "hotkeys" or "hidden"
    required property var actions

    signal targetRequested(string target)
    signal cycleRequested()

    Item {
        id: tonightBar

        readonly property bool active: bar.mode === "tonight"

        objectName: "tonightBar"
        width: parent.width
        height: active && (!operatorState.sessionReadyConfirmed || operatorState.upcomingAudienceAdSlots.length > 0) ? KestThemeLibrary.scaled(42) : 0
        visible: height > 0
        clip: true

        Behavior on height { NumberAnimation { duration: 260; easing.type: Easing.OutCubic } }

        TonightBar {
            anchors { left: parent.left; right: parent.right; top: parent.top }
            height: KestThemeLibrary.scaled(42)
            displayActive: tonightBar.active && tonightBar.height > 1
            reaches: bar.actions.reaches
            onTargetRequested: target => bar.targetRequested(target)
            onCycleRequested: bar.cycleRequested()
        }
    }
    Item {
        width: parent.width
        height: KestThemeLibrary.scaled(42)
        visible: bar.mode === "hotkeys"

        HotkeyBar {
            anchors { fill: parent; margins: 4 }
            actions: bar.actions
        }
    }
}
