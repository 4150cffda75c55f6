import QtQuick

/// How long things move, by the operator's animation mode.
QtObject {
    readonly property bool enabled: operatorState.animationMode !== "off"
    readonly property int quickDuration: duration(90, 130, 180, 260)
    readonly property int slowDuration: duration(180, 260, 360, 520)
    readonly property int toastDisplayDuration: 3200
    readonly property int toastFadeDuration: slowDuration

    function duration(quick, subtle, standard, slow) {
        switch (operatorState.animationMode) {
        case "off": return 0
        case "quick": return quick
        case "standard": return standard
        case "long": return slow
        }
        return subtle
    }
}
