import QtQuick

/// The base of every tool window. It never closes itself: Esc and the window system's close become `dismissRequested`,
/// and the owner hides it.
Window {
    id: dialogWindow

    property bool childDialogOpen: false
    property real preferredWidthRatio: 0.82
    property real preferredHeightRatio: 0.9
    property int maximumAutoWidth: 0
    property int maximumAutoHeight: 0
    property bool preserveInitialSize: false
    readonly property int dialogMargin: 20
    readonly property int dialogSpacing: 14
    readonly property int panePadding: 18

    signal dismissRequested()

    function boundedDialogWidth(availableWidth) {
        return boundedSize(availableWidth, 320, preferredWidthRatio, maximumAutoWidth, minimumWidth)
    }
    function boundedDialogHeight(availableHeight) {
        return boundedSize(availableHeight, 260, preferredHeightRatio, maximumAutoHeight, minimumHeight)
    }
    function boundedSize(available, least, ratio, bound, minimum) {
        const preferred = Math.round(available * ratio)
        return Math.min(Math.max(least, available - 40), Math.max(minimum, bound > 0 ? Math.min(preferred, bound) : preferred))
    }

    function higTextWidth(emUnits) { return Math.round(KestThemeLibrary.labelPixelSize * Math.max(1, emUnits)) }
    function higDialogWidth(textEmUnits, fixedChromeWidth) {
        return Math.round(higTextWidth(textEmUnits) + 2 * dialogMargin + Math.max(0, fixedChromeWidth || 0))
    }
    function higFocusedTaskDialogWidth(fixedChromeWidth) { return higDialogWidth(layout.higFocusedTaskDialogTextEmWidth, fixedChromeWidth) }
    function higComfortableDialogWidth(fixedChromeWidth) { return higDialogWidth(layout.higComfortableDialogTextEmWidth, fixedChromeWidth) }
    function higDataDialogWidth(fixedChromeWidth) { return higDialogWidth(layout.higDataDialogTextEmWidth, fixedChromeWidth) }

    function placementBounds() {
        return {
            x: operatorState.dialogScreenX,
            y: operatorState.dialogScreenY,
            width: Math.max(360, operatorState.dialogScreenWidth),
            height: Math.max(320, operatorState.dialogScreenHeight)
        }
    }
    function placeAtMonitorTop(bounds) {
        const margin = dialogMargin
        width = Math.min(width, Math.max(320, bounds.width - 2 * margin))
        height = Math.min(height, Math.max(260, bounds.height - 2 * margin))
        const wantedX = bounds.x + Math.max(margin, Math.round((bounds.width - width) / 2))
        x = Math.max(bounds.x + margin, Math.min(wantedX, bounds.x + bounds.width - width - margin))
        y = Math.max(bounds.y + margin, Math.min(bounds.y + margin, bounds.y + bounds.height - height - margin))
    }
    function applyConfiguredScreen() {
        const bounds = placementBounds()
        if (!preserveInitialSize) {
            width = boundedDialogWidth(bounds.width)
            height = boundedDialogHeight(bounds.height)
        }
        placeAtMonitorTop(bounds)
    }
    function followNewBound(bound) {
        if (visible && bound > 0 && !preserveInitialSize)
            Qt.callLater(applyConfiguredScreen)
    }

    width: boundedDialogWidth(Screen.desktopAvailableWidth)
    height: boundedDialogHeight(Screen.desktopAvailableHeight)
    minimumWidth: Math.min(layout.standardDialogMinWidth, Screen.desktopAvailableWidth - 40)
    color: operatorState.canvasColor

    onVisibleChanged: {
        if (!visible)
            return
        Qt.callLater(applyConfiguredScreen)
        raise()
        requestActivate()
    }
    onMaximumAutoWidthChanged: followNewBound(maximumAutoWidth)
    onMaximumAutoHeightChanged: followNewBound(maximumAutoHeight)
    onClosing: close => {
        close.accepted = false
        dismissRequested()
    }

    FocusAfterPopups { window: dialogWindow }
    Shortcut {
        sequence: "Esc"
        context: Qt.ApplicationShortcut
        enabled: dialogWindow.visible && operatorState.focusedWindow === dialogWindow && !dialogWindow.childDialogOpen
        onActivated: dialogWindow.dismissRequested()
    }
}
