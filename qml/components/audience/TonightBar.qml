import QtQuick

/// What is ready for tonight, and what comes next.
Item {
    id: bar

    property bool displayActive: true
    readonly property bool sessionConfirmed: operatorState.sessionReadyConfirmed

    signal targetRequested(string target)
    signal cycleRequested()

    objectName: "tonightBarContent"
}
