import QtQuick

/// One line of a report window, cut at its right end.
ThemeText {
    property bool quiet: false

    color: quiet ? operatorState.textSecondaryColor : operatorState.textPrimaryColor
    elide: Text.ElideRight
    maximumLineCount: 1
    verticalAlignment: Text.AlignVCenter
}
