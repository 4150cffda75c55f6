import QtQuick

/// The path of a file or folder; the buttons that change it are declared in it.
SettingsRow {
    id: pathRow

    required property string path
    property string placeholderText: ""

    wide: true
    stretches: true
    spanningLabelWidth: 0

    SettingsRemark {
        text: pathRow.path || pathRow.placeholderText
        color: pathRow.path ? KestThemeLibrary.fileItemColor : operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.smallPixelSize
        fontSizeMode: pathRow.path ? Text.FixedSize : Text.HorizontalFit // a few words stay whole
        minimumPixelSize: Math.round(0.7 * font.pixelSize)
        elide: Text.ElideMiddle
    }
}
