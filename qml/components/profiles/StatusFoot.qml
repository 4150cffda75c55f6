import QtQuick
import QtQuick.Layouts

/// The operator's status under a line, at the foot of a column.
ColumnLayout {
    Layout.fillHeight: true
    spacing: 12

    Item { Layout.fillHeight: true }
    Rectangle { Layout.fillWidth: true; implicitHeight: 1; color: operatorState.borderColor }
    ProfileSentence { text: operatorState.status; maximumLineCount: 3; elide: Text.ElideRight }
}
