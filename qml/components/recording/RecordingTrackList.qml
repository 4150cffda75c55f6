pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// What a take can hold: the inputs that are there, then the program's own sources.
ListView {
    id: list

    required property var capabilities
    /// As text, so that the list keeps its rows and its place while they read the same.
    readonly property string tracks: JSON.stringify([...capabilities.deviceTracks ?? [], ...capabilities.sourceTracks ?? []])

    objectName: "recordingTrackList"
    implicitHeight: Math.max(124, Math.min(280, count * (54 + spacing) - spacing))
    model: JSON.parse(tracks)
    spacing: 6
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    ScrollBar.vertical: ScrollBar { policy: list.contentHeight > list.height ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }

    component Detail: ThemeText {
        color: operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.smallPixelSize
        elide: Text.ElideRight
    }

    delegate: HoverRow {
        id: row

        required property int index
        required property var modelData
        readonly property var track: modelData

        width: list.width
        height: Math.max(54, content.implicitHeight + 8)
        radius: 6
        rowIndex: index
        transparentOddRows: true

        RowLayout {
            id: content

            anchors { left: parent.left; leftMargin: 9; right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            spacing: 10

            Detail {
                Layout.preferredWidth: KestThemeLibrary.scaled(32)
                text: String(row.track.trackOrdinal + 1).padStart(2, "0")
                font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.labelPixelSize }
            }
            ColumnLayout {
                spacing: 0

                Detail {
                    Layout.fillWidth: true
                    text: row.track.name
                    color: operatorState.textPrimaryColor
                    font { bold: true; pixelSize: KestThemeLibrary.labelPixelSize }
                }
                Detail {
                    Layout.fillWidth: true
                    text: `${row.track.sourceKind}  ${row.track.minimumSampleRate}-${row.track.maximumSampleRate} Hz  ${row.track.maximumChannelCount} ch`
                }
            }
            Detail {
                Layout.preferredWidth: KestThemeLibrary.scaled(68)
                text: row.track.default ? "Default" : row.track.kind === "appAudioSource" ? "App" : "Input"
                horizontalAlignment: Text.AlignRight
            }
        }
    }
}
