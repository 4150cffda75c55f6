import QtQuick
import "../SettingsValues.js" as SettingsValues

/// Chooses among records with an `id` and a `title`, or among words that are both.
OperatorComboBox {
    id: box

    required property var options
    required property var storedId
    property real leastWidth: 180
    readonly property int storedIndex: SettingsValues.optionIndex(options, storedId)
    // Equal titles leave the model alone, so an open list stays as it is through every notification.
    readonly property list<string> titles: options.map(option => option.title ?? option)

    signal committed(var id)

    function showStored() {
        currentIndex = Qt.binding(() => count > 0 ? storedIndex : -1)
    }

    implicitWidth: Math.max(leastWidth, metrics.widest + 40)
    rightPadding: 0
    model: titles
    onModelChanged: showStored()
    onActivated: index => {
        const option = options[index]
        if (option !== undefined)
            committed(option.id ?? option)
        showStored()
    }
    Component.onCompleted: showStored()

    FontMetrics {
        id: metrics

        readonly property real widest: font.pixelSize > 0 ? Math.max(0, ...box.titles.map(title => advanceWidth(title))) : 0

        font: box.font
    }
}
