pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// A value between a minus and a plus button, under its name or beside it; a double click on the value resets it.
GridLayout {
    id: adjustment

    required property string label
    required property string value
    required property string valueName
    property string buttonName: ""
    property bool stacked: false ///< The name stands above.
    property bool ready: true
    property bool adjustable: ready
    property bool canLower
    property bool canRaise
    property string lowerHelp
    property string raiseHelp
    property string resetHelp
    property int textSize: KestThemeLibrary.labelPixelSize

    signal stepped(int direction)
    signal resetAsked()

    component Step: OperatorButton {
        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: 1
        Layout.minimumWidth: adjustment.stacked ? 22 : 41
        focusPolicy: Qt.TabFocus
        tabStyle: true
        leftPadding: 2
        font.pixelSize: adjustment.textSize + 2
    }

    columns: stacked ? 3 : 4
    columnSpacing: stacked ? 2 : 5
    rowSpacing: 1

    HoverHandler { id: hover }
    ToolTip.delay: 700
    ToolTip.text: resetHelp
    ToolTip.visible: ready && hover.hovered && !minus.hovered && !plus.hovered

    ThemeText {
        Layout.columnSpan: adjustment.stacked ? 3 : 1
        Layout.fillWidth: adjustment.stacked
        Layout.preferredWidth: adjustment.stacked ? -1 : 4 * adjustment.textSize
        text: adjustment.label
        color: operatorState.textSecondaryColor
        font { pixelSize: adjustment.stacked ? KestThemeLibrary.captionPixelSize - 1 : adjustment.textSize; bold: true }
        horizontalAlignment: adjustment.stacked ? Text.AlignHCenter : Text.AlignLeft
    }
    Step {
        id: minus

        objectName: adjustment.buttonName && adjustment.buttonName + "Minus"
        text: "−"
        enabled: adjustment.adjustable && adjustment.canLower
        helpText: adjustment.lowerHelp
        onClicked: adjustment.stepped(-1)
    }
    ThemeText {
        objectName: adjustment.valueName
        Layout.fillWidth: true
        Layout.preferredWidth: 1.4
        Layout.minimumWidth: adjustment.stacked ? Math.min(42, 2.6 * adjustment.textSize) : 2.2 * adjustment.textSize
        Layout.fillHeight: true
        text: adjustment.value
        color: operatorState.textPrimaryColor
        font.pixelSize: adjustment.textSize
        fontSizeMode: Text.Fit
        minimumPixelSize: 10
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        Accessible.role: Accessible.StaticText
        Accessible.name: adjustment.label + " " + adjustment.value

        MouseArea {
            anchors.fill: parent
            enabled: adjustment.adjustable
            hoverEnabled: enabled
            cursorShape: enabled ? Qt.PointingHandCursor : Qt.ArrowCursor
            onDoubleClicked: adjustment.resetAsked()
        }
    }
    Step {
        id: plus

        objectName: adjustment.buttonName && adjustment.buttonName + "Plus"
        text: "+"
        enabled: adjustment.adjustable && adjustment.canRaise
        helpText: adjustment.raiseHelp
        onClicked: adjustment.stepped(1)
    }
}
