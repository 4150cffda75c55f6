pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The strip above the workspace. Until the session is confirmed it shows what is ready for tonight and what is missing;
/// from then on it announces the next ad.
Rectangle {
    id: bar

    property bool displayActive: true
    property bool entranceReady: false
    property var reaches: target => true ///< Whether the place of that name can be opened.
    readonly property bool sessionConfirmed: operatorState.sessionReadyConfirmed
    readonly property var rows: sessionConfirmed ? [] : operatorState.tonightBarRows
    readonly property var nextAd: sessionConfirmed ? operatorState.upcomingAudienceAdSlots[0] : undefined
    readonly property bool entered: displayActive && entranceReady
    property real slideOffset: entered ? 0 : -height - 6

    signal targetRequested(string target)
    signal cycleRequested()

    /// Room for a chip's name and its button; the value gives way.
    function leastWidth(row) {
        return row.fixVisible ? 152 : 88
    }

    objectName: "tonightBarContent"
    color: "transparent"
    opacity: entered ? 1 : 0
    transform: Translate { y: bar.slideOffset }
    Component.onCompleted: Qt.callLater(() => entranceReady = true)

    Behavior on slideOffset { NumberAnimation { duration: 260; easing.type: Easing.OutCubic } }
    Behavior on opacity { NumberAnimation { duration: 220; easing.type: Easing.OutCubic } }

    component Chip: OperatorButton {
        id: chip

        required property int index
        readonly property var row: bar.rows[index] ?? ({})
        readonly property color stateColor: row.state === "ok" ? operatorState.statusColors.success
                                          : row.state === "warn" ? operatorState.statusColors.warning
                                          : row.state === "busy" ? operatorState.accentColor : operatorState.textSecondaryColor

        objectName: "tonightBarChip_" + (row.id ?? "")
        Layout.fillWidth: true
        Layout.minimumWidth: bar.leastWidth(row)
        // A long value takes no room from the short ones beside it.
        Layout.preferredWidth: Math.min(KestThemeLibrary.scaled(170), Math.ceil(implicitContentWidth) + leftPadding + rightPadding)
        Layout.preferredHeight: KestThemeLibrary.scaled(34)
        enabled: bar.reaches(row.target)
        helpText: row.label + ": " + row.value
        font.pixelSize: KestThemeLibrary.scaled(12)
        verticalPadding: 0
        labelHeight: height // which its two lines fill
        onClicked: bar.targetRequested(row.target)

        contentItem: RowLayout {
            spacing: 6

            Rectangle {
                implicitWidth: 8
                implicitHeight: 8
                radius: 4
                color: chip.stateColor
            }
            // One above the other, or eight chips would not fit a small window.
            ColumnLayout {
                spacing: 0

                ThemeText {
                    Layout.fillWidth: true
                    text: chip.row.label ?? ""
                    color: chip.faceTextColor
                    font { pixelSize: KestThemeLibrary.scaled(12); bold: true }
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 11
                }
                ThemeText {
                    Layout.fillWidth: true
                    text: chip.row.value ?? ""
                    color: chip.faceTextColor
                    font.pixelSize: KestThemeLibrary.scaled(12)
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: KestThemeLibrary.scaled(11)
                    elide: Text.ElideRight
                }
            }
            OperatorButton {
                objectName: "tonightBarTarget_" + (chip.row.id ?? "")
                Layout.preferredHeight: KestThemeLibrary.scaled(24)
                visible: chip.row.fixVisible ?? false
                text: chip.row.fixLabel ?? ""
                font.pixelSize: KestThemeLibrary.scaled(12)
                prominent: enabled
                onClicked: bar.targetRequested(chip.row.fixTarget)
            }
        }
    }

    RowLayout {
        anchors { fill: parent; leftMargin: layout.grid; rightMargin: layout.grid }
        spacing: 8

        Flickable {
            id: strip

            Layout.fillWidth: true
            Layout.fillHeight: true
            contentWidth: Math.max(width, bar.sessionConfirmed ? announcements.implicitWidth : chips.leastWidth)
            contentHeight: height
            flickableDirection: Flickable.HorizontalFlick
            boundsBehavior: Flickable.StopAtBounds
            clip: true

            RowLayout {
                id: chips

                readonly property real leastWidth: bar.rows.reduce((sum, row) => sum + bar.leastWidth(row) + spacing, 0)

                width: strip.contentWidth
                height: strip.height
                visible: !bar.sessionConfirmed
                spacing: 8

                Repeater {
                    model: bar.rows.length
                    Chip {}
                }
            }
            Row {
                id: announcements

                height: strip.height
                visible: bar.sessionConfirmed
                spacing: 8

                OperatorButton {
                    objectName: "tonightBarNextAd"
                    anchors.verticalCenter: parent.verticalCenter
                    visible: Boolean(bar.nextAd)
                    enabled: bar.reaches("audience-ads")
                    text: "Next Ad · " + (bar.nextAd?.time ?? "")
                    Accessible.name: text + ", local time. Open Ad Cards"
                    ToolTip.text: "Scheduled in local time; skipped during performances"
                    onClicked: bar.targetRequested("audience-ads")
                }
            }
        }
        OperatorButton {
            objectName: "tonightBarConfirm"
            Layout.preferredHeight: KestThemeLibrary.scaled(28)
            visible: !bar.sessionConfirmed
            text: "I Confirm"
            helpText: "Room and media are ready for tonight"
            font.pixelSize: KestThemeLibrary.scaled(12)
            prominent: true
            focusPolicy: Qt.TabFocus // it vanishes with the click
            onClicked: operatorState.confirmSessionReady()
        }
        OperatorSurface {
            id: cycle

            readonly property color cycleTextColor: operatorState.surfaceTextColor(color)

            objectName: "tonightBarCycle"
            Layout.preferredWidth: KestThemeLibrary.scaled(82)
            Layout.preferredHeight: KestThemeLibrary.scaled(28)
            cornerRadius: 5
            drawMaterial: false
            active: cycleArea.containsMouse
            pressed: cycleArea.pressed
            Accessible.role: Accessible.Button
            Accessible.name: "Show hotkeys"
            Accessible.onPressAction: bar.cycleRequested()

            ThemeText {
                anchors.centerIn: parent
                text: "` Hotkeys"
                color: cycle.cycleTextColor
                font { pixelSize: KestThemeLibrary.scaled(12); bold: true }
            }
            MouseArea {
                id: cycleArea

                anchors.fill: parent
                hoverEnabled: true
                cursorShape: Qt.PointingHandCursor
                onClicked: bar.cycleRequested()
            }
        }
    }
}
