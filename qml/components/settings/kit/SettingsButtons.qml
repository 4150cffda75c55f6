import QtQuick

/// Buttons across the grid; those that do not fit go on a second line.
Flow {
    width: parent.width
    spacing: 10
}
