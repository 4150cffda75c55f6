pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "AdCardRules.js" as Rules

/// The fields of the card that is being edited. They show the draft and ask for its changes.
AdPanel {
    id: form

    required property var draft
    required property bool isNew
    required property bool dirty
    required property string errorText
    readonly property alias firstField: titleField
    readonly property bool isText: draft.mediaType === "text"

    signal edited(string key, var value)
    signal timeFinished(string key, string value)
    signal fileRequested()
    signal saveRequested()
    signal closeRequested()
    signal deleteRequested()

    component DraftField: OperatorTextField {
        required property string key
        readonly property string stored: form.draft[key] ?? ""

        Layout.fillWidth: true
        text: stored
        selectByMouse: true
        onTextEdited: form.edited(key, text)
        onStoredChanged: text = stored
    }
    component TimeField: DraftField {
        maximumLength: 8
        onActiveFocusChanged: if (activeFocus && [Qt.TabFocusReason, Qt.BacktabFocusReason].includes(focusReason)) selectAll()
        // A hidden field keeps the focus and finishes its editing later.
        onEditingFinished: if (form.visible) form.timeFinished(key, text)
    }
    component Labelled: ColumnLayout {
        property alias label: caption.text

        Layout.preferredWidth: 1
        Layout.fillWidth: true
        spacing: 4

        AdText { id: caption }
    }
    component Choice: OperatorComboBox {
        required property string key
        required property var values

        Layout.fillWidth: true
        currentIndex: Math.max(0, values.indexOf(form.draft[key]))
        onActivated: index => form.edited(key, values[index])
    }

    objectName: "adCardForm"

    RowLayout {
        spacing: 10

        AdText { text: form.isNew ? "New Ad" : "Ad Details"; strong: true }
        AdText { Layout.fillWidth: false; text: form.dirty ? "Unsaved changes" : "Saved" }
        OperatorCheckBox { text: "Enabled"; checked: form.draft.enabled === true; onClicked: form.edited("enabled", checked) }
    }
    Labelled {
        label: "Title"

        DraftField { id: titleField; key: "title"; maximumLength: 120; helpText: "Ad title"; placeholderText: "Friday happy hour" }
    }
    RowLayout {
        spacing: 10

        Labelled { label: "Source"; Choice { key: "mediaType"; values: Rules.types; model: ["Text", "Video", "Image"]; Accessible.name: "Source" } }
        Labelled {
            label: "Placement"

            Choice { key: "placement"; values: Rules.placements; model: ["Fullscreen", "Overlay", "Marquee"]; Accessible.name: "Placement" }
        }
    }
    Labelled {
        label: form.isText ? "Message" : "Caption (optional)"

        OperatorTextArea {
            readonly property string stored: form.draft.text ?? ""

            Layout.fillWidth: true
            Layout.preferredHeight: Math.max(90, implicitHeight)
            wrapMode: Text.Wrap
            helpText: "Ad message or caption"
            onStoredChanged: if (text !== stored) text = stored
            onTextChanged: if (activeFocus && form.visible && text !== stored) form.edited("text", text)
        }
    }
    RowLayout {
        visible: !form.isText
        spacing: 10

        DraftField { key: "mediaPath"; helpText: "Ad media source path"; placeholderText: "Choose a local media file" }
        OperatorButton { text: "Choose File…"; outlined: true; onClicked: form.fileRequested() }
    }
    AdText { text: "Schedule · local time"; strong: true }
    GridLayout {
        columns: form.width - 2 * form.margins < 420 ? 1 : 3
        columnSpacing: 10

        Labelled {
            label: "From"

            TimeField { objectName: "adStartTimeField"; key: "startTime"; helpText: "Ad start time, 24-hour HH:mm"; placeholderText: "18:00" }
        }
        Labelled {
            label: "Until"

            TimeField { objectName: "adEndTimeField"; key: "endTime"; helpText: "Ad end time, 24-hour HH:mm"; placeholderText: "23:00" }
        }
        Labelled {
            label: "Duration · seconds"

            OperatorSpinBox {
                Layout.fillWidth: true
                from: 5
                to: 600
                editable: true
                value: form.draft.durationSeconds || operatorState.scheduledAudienceAdDurationSeconds
                Accessible.name: "Ad duration in seconds"
                onValueModified: if (form.visible) form.edited("durationSeconds", value)
            }
        }
    }
    Flow {
        Layout.fillWidth: true
        spacing: 4

        Repeater {
            model: ["Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"]

            OperatorCheckBox {
                required property string modelData
                required property int index
                readonly property var days: Array.from(form.draft.daysOfWeek ?? [])

                text: modelData
                checked: days.includes(index + 1)
                onClicked: form.edited("daysOfWeek", days.filter(day => day !== index + 1).concat(checked ? [index + 1] : []))
            }
        }
    }
    AdText { text: "No days selected means every day. Overnight windows belong to the starting day. Ads pause during performances." }
    AdText { visible: text !== ""; text: form.errorText; strong: true; Accessible.role: Accessible.AlertMessage; Accessible.name: text }
    RowLayout {
        spacing: 10

        OperatorButton { text: "Save Ad"; enabled: form.dirty; prominent: enabled; onClicked: form.saveRequested() }
        OperatorButton { text: form.dirty ? "Cancel" : "Done"; outlined: true; onClicked: form.closeRequested() }
        Item { Layout.fillWidth: true }
        OperatorButton { text: "Delete…"; visible: !form.isNew; outlined: true; onClicked: form.deleteRequested() }
    }
}
