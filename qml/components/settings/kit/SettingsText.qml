import QtQuick

ThemeText {
    property bool secondary: false

    color: secondary ? operatorState.textSecondaryColor : operatorState.textPrimaryColor
    font.pixelSize: KestThemeLibrary.labelPixelSize
    verticalAlignment: Text.AlignVCenter
}
