import QtQuick
import QtQuick.Layouts

/// A line of the ad editor: a note, or with `strong` a heading.
ThemeText {
    property bool strong: false

    Layout.fillWidth: true
    color: strong ? operatorState.textPrimaryColor : operatorState.textSecondaryColor
    font { bold: strong; pixelSize: KestThemeLibrary.labelPixelSize }
    wrapMode: Text.Wrap
}
