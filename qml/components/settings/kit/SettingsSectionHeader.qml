import QtQuick
import "../SettingsValues.js" as SettingsValues

Item {
    id: section

    required property string text
    property string searchTags: ""
    readonly property bool searchMatched: SettingsSearch.textMatchesSearch(text, searchTags)
    property int gapAbove: 44

    objectName: SettingsValues.anchorName(text)
    width: parent.width
    height: gapAbove + header.height

    Accessible.role: Accessible.Heading
    Accessible.name: text
    Accessible.description: searchTags

    Rectangle {
        anchors { fill: header; leftMargin: 10 }
        radius: 5
        visible: section.searchMatched
        color: SettingsSearch.settingsSearchHighlightColor
    }
    OperatorSectionHeader {
        id: header

        y: section.gapAbove
        width: section.width
        text: section.text
    }
}
