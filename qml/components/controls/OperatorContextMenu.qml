pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

/// A context menu. Its entries look the same whether they are declared as items or as actions.
Menu {
    id: root

    property int contextFontSize: Math.round(operatorState.applicationFontSize * 1.2)
    property int contextHorizontalPadding: 18
    property int contextVerticalPadding: 9

    /// The keys that do the same as an entry.
    function keysOf(item) {
        return item.action?.keys ?? item.action?.shortcut ?? ""
    }
    /// For the Menu key: the pointer may rest anywhere, and would choose the entry that opens under it. Without a row, at the pointer.
    function popupBelow(row) {
        if (row)
            popup(row.mapToItem(parent, 0, row.height))
        else
            popup()
    }
    function dress(item) {
        if (!(item instanceof MenuItem) || item.background instanceof OperatorMenuItemFace)
            return
        item.leftPadding = item.rightPadding = Qt.binding(() => root.contextHorizontalPadding)
        item.topPadding = item.bottomPadding = Qt.binding(() => root.contextVerticalPadding)
        item.implicitWidth = Qt.binding(() => Math.max(190, widthOfTick(item) + boldWidth(item.text) + 2 + widthOfKeys(item) + item.leftPadding + item.rightPadding))
        item.implicitHeight = Qt.binding(() => Math.max(38, item.implicitContentHeight + item.topPadding + item.bottomPadding))
        item.contentItem = label.createObject(item, {item: item})
        // The tick and the arrow of a submenu are drawn in this colour.
        item.palette.windowText = Qt.binding(() => item.contentItem.color)
        item.background = face.createObject(item, {item: item})
    }

    // Names the font, so that a binding follows it.
    function boldWidth(text) { return boldMetrics.font ? boldMetrics.advanceWidth(text) : 0 }
    function widthOfTick(item) { return item.checkable ? item.indicator.width + item.spacing : 0 }
    function widthOfKeys(item) {
        const keys = keysOf(item)
        return keys ? boldWidth(keys) + 28 : 0
    }

    // As wide as its widest entry in bold, so that it keeps its width while the highlight moves.
    implicitWidth: {
        let widest = 190
        for (let i = 0; i < count; ++i)
            widest = Math.max(widest, itemAt(i).implicitWidth)
        return widest
    }
    onAboutToShow: {
        for (let i = 0; i < count; ++i)
            dress(itemAt(i))
    }
    // Escape closes the menu, not the window around it.
    Component.onCompleted: contentItem.parent.Keys.shortcutOverride.connect(event => event.accepted = event.key === Qt.Key_Escape)

    background: Rectangle {
        // A menu without a height makes no entries, and without entries it gets no height.
        implicitWidth: 190
        implicitHeight: 38
        color: operatorState.raisedColor
        border.color: operatorState.borderColor
        radius: 6
    }

    FontMetrics {
        id: boldMetrics

        font.family: KestThemeLibrary.bodyFont
        font.pixelSize: root.contextFontSize
        font.bold: true
    }
    Component { id: face; OperatorMenuItemFace {} }
    Component {
        id: label

        ThemeText {
            id: words

            required property MenuItem item

            leftPadding: root.widthOfTick(item)
            text: item.text
            color: !item.enabled ? operatorState.textSecondaryColor
                 : item.highlighted ? operatorState.surfaceTextColor(operatorState.accentColor) : operatorState.textPrimaryColor
            opacity: item.enabled ? 1 : 0.48
            font.pixelSize: root.contextFontSize
            font.family: KestThemeLibrary.bodyFont
            font.bold: item.highlighted
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight

            ThemeText {
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                text: root.keysOf(words.item)
                color: words.color
                opacity: 0.7
                font { pixelSize: Math.round(0.85 * words.font.pixelSize); family: words.font.family }
            }
        }
    }
}
