import QtQuick

/// In the middle of an empty list: what belongs there, or why nothing is shown.
ThemeText {
    anchors.centerIn: parent
    width: parent.width - 48
    color: operatorState.textSecondaryColor
    font.pixelSize: operatorState.applicationFontSize - 2
    horizontalAlignment: Text.AlignHCenter
    wrapMode: Text.Wrap
}
