import QtQuick

/// The history of the night, and the soundboard, at hand.
OperatorSurface {
    id: panel

    property string selectedPanel: "history"

    function showHistory() {
        selectedPanel = selectedPanel === "history" && !operatorState.utilityPanelCollapsed ? "soundboard" : "history"
        operatorState.utilityPanelCollapsed = false
    }

    objectName: "compactUtility"
    tone: "surface"
}
