import QtQuick

/// A filter of the song search; each click takes the next of its choices.
OperatorPillButton {
    required property string label
    required property int leastWidth

    implicitWidth: Math.max(leastWidth, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: KestThemeLibrary.scaled(30)
    leftPadding: 13
    rightPadding: 13
    font.pixelSize: KestThemeLibrary.scaled(12)
    text: label
    helpText: "Change search filter: " + label
    focusPolicy: Qt.TabFocus // the words are typed on
    checkable: false
    checked: down
}
