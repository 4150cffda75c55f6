import QtQuick
import QtQuick.Layouts

/// The selected login. What is typed here stays until it is sent or another login is selected.
Rectangle {
    id: editor

    required property var login ///< null when there is none
    property string fieldsKey: "" ///< whose the fields are
    property bool tagsEdited: false

    signal regularRequested(string key, bool regular)
    signal tagsRequested(string key, string tags)
    signal pinRequested(string key, string code, string confirmCode)
    signal deleteRequested()

    /// Tags that were typed for the login before go to that one.
    function follow(next: var) {
        if ((next?.key ?? "") !== fieldsKey) {
            const key = fieldsKey, tags = tagsField.text, edited = tagsEdited
            forget()
            fieldsKey = next?.key ?? ""
            if (edited)
                tagsRequested(key, tags)
        }
        if (!tagsEdited && tagsField.text !== (next?.tagText ?? ""))
            tagsField.text = next?.tagText ?? ""
    }
    function forget() {
        tagsEdited = false
        codeField.text = confirmField.text = ""
    }
    function commitTags() {
        if (!tagsEdited)
            return
        tagsEdited = false
        tagsRequested(fieldsKey, tagsField.text)
    }
    function commitPin() {
        const code = codeField.text, confirmCode = confirmField.text
        codeField.text = confirmField.text = ""
        pinRequested(fieldsKey, code, confirmCode)
    }

    component PinField: OperatorTextField {
        function normalizeCode() {
            const digits = text.replace(/[^0-9]/g, "").slice(0, 6)
            if (digits !== text)
                text = digits
        }

        Layout.fillWidth: true
        maximumLength: 6
        inputMethodHints: Qt.ImhDigitsOnly
        echoMode: TextInput.Password
        passwordMaskDelay: 600
        selectByMouse: true
        onTextEdited: normalizeCode()
    }

    radius: 7
    color: operatorState.surfaceColor
    clip: true

    ColumnLayout {
        anchors { fill: parent; margins: 16 }
        spacing: 12

        ThemeText {
            Layout.fillWidth: true
            text: editor.login?.name ?? "No Singer Selected"
            color: operatorState.textPrimaryColor
            font { pixelSize: KestThemeLibrary.scaled(18); bold: true }
            elide: Text.ElideRight
        }
        ThemeText {
            Layout.fillWidth: true
            text: !editor.login ? "Create singer logins from the remote request page."
                : editor.login.hasCode ? "Singer PIN is set" : "Set a 6 digit PIN before this singer can log in remotely"
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.labelPixelSize
            wrapMode: Text.WordWrap
        }
        Rectangle {
            Layout.fillWidth: true
            Layout.preferredHeight: 1
            color: operatorState.borderColor
        }
        ColumnLayout {
            enabled: editor.login !== null
            spacing: 12

            RowLayout {
                spacing: 8

                OperatorCheckBox {
                    objectName: "remoteSingerRegular"
                    checked: editor.login?.venueRegular === true
                    Accessible.name: "Venue Regular"
                    onToggled: {
                        const wanted = checked
                        checked = Qt.binding(() => editor.login?.venueRegular === true)
                        editor.regularRequested(editor.fieldsKey, wanted)
                    }
                }
                ThemeText {
                    Layout.fillWidth: true
                    text: "Venue Regular"
                    color: editor.login?.venueRegular ? KestThemeLibrary.themeTextColor("#63d471") : operatorState.textPrimaryColor
                    font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
                }
            }
            OperatorTextField {
                id: tagsField

                objectName: "remoteSingerTags"
                Layout.fillWidth: true
                placeholderText: "Tags, separated by commas"
                selectByMouse: true
                onTextEdited: editor.tagsEdited = true
                onEditingFinished: editor.commitTags()
            }
            PinField {
                id: codeField

                objectName: "remoteSingerPin"
                placeholderText: "New 6 digit PIN"
                onAccepted: confirmField.forceActiveFocus()
            }
            PinField {
                id: confirmField

                objectName: "remoteSingerPinAgain"
                placeholderText: "Confirm new PIN"
                onAccepted: editor.commitPin()
            }
            RowLayout {
                spacing: 10

                OperatorButton {
                    objectName: "remoteSingerChangePin"
                    Layout.preferredWidth: Math.max(112, implicitWidth)
                    text: "Change PIN"
                    onClicked: editor.commitPin()
                }
                OperatorButton {
                    objectName: "remoteSingerDelete"
                    Layout.preferredWidth: Math.max(86, implicitWidth)
                    text: "Delete"
                    onClicked: editor.deleteRequested()
                }
                Item { Layout.fillWidth: true }
            }
        }
        Item { Layout.fillHeight: true }
    }
}
