import QtQuick
import QtQuick.Layouts

/// A line of the typography preview.
ThemeText {
    property bool quiet: false

    Layout.fillWidth: true
    color: quiet ? operatorState.textSecondaryColor : operatorState.textPrimaryColor
    font.pixelSize: KestThemeLibrary.labelPixelSize
    verticalAlignment: Text.AlignVCenter
    elide: wrapMode === Text.NoWrap ? Text.ElideRight : Text.ElideNone
}
