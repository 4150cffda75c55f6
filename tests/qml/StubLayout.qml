import QtQuick

QtObject {
    readonly property int standardDialogMinWidth: 960
    readonly property real higFocusedTaskDialogTextEmWidth: 44
    readonly property real higComfortableDialogTextEmWidth: 52
    readonly property real higDataDialogTextEmWidth: 64
}
