import QtQuick

/// A pill that shows `checked` as it is given, whatever is clicked.
OperatorPillButton {
    checkable: false
}
