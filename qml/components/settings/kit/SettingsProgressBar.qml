import QtQuick
import QtQuick.Controls.Basic

ProgressBar {
    width: parent.width
    palette { dark: operatorState.accentColor; midlight: operatorState.sunkenSurfaceColor }
}
