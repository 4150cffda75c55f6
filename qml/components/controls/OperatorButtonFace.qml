pragma ComponentBehavior: Bound
import QtQuick

/// The painted face of an `OperatorButton`. What only one skin family or state shows is made when it shows.
Rectangle {
    id: face

    required property Item button
    readonly property bool framed: !button.bottomRuleOnly
    readonly property bool emphasised: button.prominent || button.selected

    /// A light of the gloss, no brighter than the label in front of it allows.
    function behindLabel(light) { return operatorState.contrastColor(light, button.faceTextColor) }

    radius: button.bottomRuleOnly ? 0 : button.tabStyle ? 4 : button.buttonRadius
    color: button.faceColor
    gradient: familyGradient.item
    border.color: button.quietBorderColor
    border.width: !framed ? 0 : button.luna ? 1 : button.borderless ? 0 : 1

    KestMotion { id: buttonMotion }
    Behavior on color {
        enabled: buttonMotion.enabled
        ColorAnimation { duration: buttonMotion.quickDuration; easing.type: Easing.OutCubic }
    }

    Loader {
        id: familyGradient

        // Without its inner panel a label would stand on bare chrome.
        sourceComponent: face.button.fifties ? (face.framed ? chromeGradient : null) : face.button.luna ? lunaGradient
                       : face.button.aqua ? aquaGradient : null
    }
    Loader {
        anchors { fill: parent; margins: 2 }
        active: face.button.luna && face.button.enabled && face.framed
        sourceComponent: lunaFrame
    }
    ThemeMaterial {
        anchors.fill: parent
        materialLayer: face.button.materialLayer
        cornerRadius: face.radius
        rail: Math.max(3, thickness)
        pressed: face.button.down
        drawTrim: !face.button.borderless && face.framed && face.button.activeChrome
    }
    Loader {
        function bezelBeside(room: real): real { return Math.min(face.button.bezel, Math.max(2, Math.floor(room / 2))) }

        // The chrome gives way to a label that fills the button, and could not be read on it.
        anchors { fill: parent; margins: bezelBeside(face.width - face.button.implicitContentWidth - 6) }
        anchors { topMargin: bezelBeside(face.height - face.button.labelHeight); bottomMargin: anchors.topMargin }
        active: face.button.fifties && face.framed
        sourceComponent: fiftiesPanel
    }
    Loader {
        anchors.fill: parent
        active: face.button.activeFocus
        sourceComponent: focusFrames
    }
    Rectangle {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: face.framed ? 3 : 0 }
        height: !face.framed || face.button.selected ? 3 : 1
        visible: face.button.tabStyle || !face.framed
        color: face.emphasised || face.button.hovered ? face.button.faceTextColor : operatorState.borderColor
    }

    Component {
        id: focusFrames

        Item {
            Rectangle {
                anchors { fill: parent; margins: -3 }
                radius: face.radius + 3
                visible: face.framed
                color: "transparent"
                border.width: 2
                border.color: face.button.luna ? face.button.lunaColors.hover || "#FFFFFF" : KestThemeLibrary.focusColor
            }
            Rectangle {
                anchors { fill: parent; margins: 2 }
                radius: Math.max(1, face.radius - 2)
                color: "transparent"
                border.width: 2
                border.color: face.button.faceTextColor
            }
        }
    }
    Component {
        id: lunaFrame

        Rectangle {
            readonly property bool lit: face.button.hovered || face.button.activeFocus

            radius: Math.max(1, face.radius - 1)
            color: "transparent"
            border.width: lit ? 2 : 1
            border.color: lit ? face.button.lunaColors.hover || face.button.faceColor
                        : face.button.down ? "#70829C" : "#80FFFFFF"
        }
    }
    Component {
        id: fiftiesPanel

        Rectangle {
            radius: Math.max(2, face.radius - 4)
            color: face.button.faceColor
            border.width: face.button.borderless ? 0 : 1
            border.color: "#263D42"
        }
    }
    Component {
        id: chromeGradient

        Gradient {
            GradientStop { position: 0; color: "#FBFFFF" }
            GradientStop { position: 0.16; color: "#B8C5C8" }
            GradientStop { position: 0.38; color: "#F6FFFF" }
            GradientStop { position: 0.49; color: "#78888E" }
            GradientStop { position: 0.52; color: "#35464D" }
            GradientStop { position: 0.66; color: "#EDF6F7" }
            GradientStop { position: 0.86; color: "#AAB7BA" }
            GradientStop { position: 1; color: "#FFFFFF" }
        }
    }
    Component {
        id: lunaGradient

        Gradient {
            id: luna

            readonly property Item button: face.button
            readonly property var colors: button.lunaColors
            readonly property color plain: button.faceColor
            // The label is chosen for the face colour, so a face of another colour than the usual one has to show.
            readonly property bool colored: face.emphasised || button.customFaceColorEnabled
                                            || button.contextMenuItem && button.enabled && (button.down || button.hovered || button.activeFocus)

            GradientStop {
                position: 0
                color: luna.button.down ? luna.plain : luna.button.destructive ? luna.colors.closeTop || luna.plain
                     : face.behindLabel(luna.colored ? Qt.lighter(luna.plain, 1.2) : luna.colors.buttonTop || luna.plain)
            }
            GradientStop {
                position: luna.button.destructive && luna.button.down ? 0.15 : 0.85 // red before the white label begins
                color: luna.button.destructive ? luna.colors.closeBottom || luna.plain : luna.colored ? luna.plain
                     : face.behindLabel((luna.button.down ? luna.colors.buttonTop : luna.colors.buttonBottom) || luna.plain)
            }
            GradientStop {
                position: 1
                color: (luna.button.destructive ? luna.colors.closeBottom : luna.colors.buttonBottom) || luna.plain
            }
        }
    }
    Component {
        id: aquaGradient

        Gradient {
            id: aqua

            readonly property color plain: face.button.faceColor
            readonly property bool down: face.button.down
            readonly property bool lightLabel: face.button.faceTextColor.r > 0.5
            readonly property color body: face.emphasised ? plain : Qt.darker(plain, 1.06)

            GradientStop { position: 0; color: aqua.down ? Qt.darker(aqua.plain, 1.12) : "#FFFFFF" }
            // A light label needs its ground dark from the top of its letters to their foot.
            GradientStop {
                position: 0.24
                color: aqua.down ? Qt.darker(aqua.plain, 1.06) : aqua.lightLabel ? face.behindLabel(Qt.lighter(aqua.plain, 1.12)) : Qt.tint(aqua.plain, "#77FFFFFF")
            }
            GradientStop { position: 0.45; color: face.emphasised ? face.behindLabel(Qt.lighter(aqua.plain, 1.18)) : aqua.plain }
            GradientStop { position: 0.52; color: aqua.body }
            GradientStop { position: aqua.down && aqua.lightLabel ? 0.76 : 0.53; color: aqua.body }
            GradientStop { position: 1; color: aqua.down ? "#FFFFFF" : Qt.darker(aqua.plain, face.emphasised ? 1.2 : 1.08) }
        }
    }
}
