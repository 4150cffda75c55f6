import QtQuick

/// An answer to a question, and the way out of a window. Return gives the answer that has the focus: desktops differ in this, and a DJ does not.
OperatorButton {
    Keys.onReturnPressed: click()
    Keys.onEnterPressed: click()
    ignoresSecondClick: true
}
