import QtQuick

/// Lies over the window while the singers panel shows its name field or a singer's menu: a press elsewhere closes them.
MouseArea {
    id: dismissLayer

    required property SingersPanel singers
    required property Item transport ///< can be worked while a name is typed

    signal dismissed()

    enabled: singers.addEntryVisible || singers.singerContextVisible
    visible: enabled
    acceptedButtons: singers.singerContextVisible ? Qt.LeftButton | Qt.RightButton : Qt.LeftButton
    onPressed: mouse => {
        // What closes a menu still does its work; what ends the typing of a name does not.
        mouse.accepted = false
        if (singers.singerContextVisible) {
            if (!singers.contextMenuContainsPoint(dismissLayer, mouse.x, mouse.y))
                singers.closeContextMenu()
        } else if (!singers.addEntryContainsPoint(dismissLayer, mouse.x, mouse.y)
                   && !transport.contains(transport.mapFromItem(dismissLayer, mouse.x, mouse.y))) {
            mouse.accepted = true
            singers.hideAddEntry()
            dismissed()
        }
    }
}
