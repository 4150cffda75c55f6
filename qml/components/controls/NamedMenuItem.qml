import QtQuick
import QtQuick.Controls.Basic

/// An entry of an OperatorContextMenu that shows a name from outside. The menu gives it its label; the style's own would
/// read the name as markup and fetch the pictures it asks for.
MenuItem {
    contentItem: Item {}
}
