import QtQuick

SettingsRow {
    id: choiceRow

    required property var options
    required property var currentId
    required property var commitId
    property alias boxWidth: box.leastWidth

    SettingsComboBox {
        id: box

        options: choiceRow.options
        storedId: choiceRow.currentId
        Accessible.name: choiceRow.label
        onCommitted: id => choiceRow.commitId(id)
    }
}
