pragma ComponentBehavior: Bound
import QtQuick

/// The drawers at the left edge of the operator's window: the theme editor, and beside it the venue's singers. The
/// workspace makes room for them.
Item {
    id: drawers

    required property bool themeEditorVisible
    required property bool themeEditorFullscreen
    required property real themeEditorTargetWidth
    required property bool profileLoginVisible

    readonly property alias themeEditor: themeEditorDrawer
    readonly property alias venueSingers: venueSingerDrawer
    /// An editor that fills the window covers the workspace and leaves it as it is.
    readonly property real reserve: (themeEditorDrawer.width > 420 ? 0 : themeEditorDrawer.width)
                                    + (venueSingerDrawer.visible ? venueSingerDrawer.item?.width ?? 0 : 0)
    readonly property bool anyOpen: reserve > 0 || themeEditorDrawer.visible

    signal themeEditorCloseRequested()
    signal themeEditorFullscreenToggleRequested()
    signal addSingerRequested(string name)
    signal singerManagementRequested()
    signal dismissed()

    function toggleVenueSingers() {
        if (venueSingerDrawer.open) {
            closeVenueSingers()
            dismissed()
        } else {
            themeEditorCloseRequested()
            venueSingerDrawer.item.open = true
        }
    }
    function closeVenueSingers() {
        if (venueSingerDrawer.item)
            venueSingerDrawer.item.open = false
    }

    LazyView {
        id: themeEditorDrawer

        objectName: "themeEditorDrawerLoader"
        sourceComponent: ThemeEditorDrawer { openWidth: drawers.themeEditorTargetWidth }
        width: open ? drawers.themeEditorTargetWidth : 0
        height: parent.height
        visible: width > 0.5
        clip: true
        wanted: drawers.themeEditorVisible
        onLoaded: item.fullscreen = Qt.binding(() => drawers.themeEditorFullscreen)

        Behavior on width { NumberAnimation { duration: 160; easing.type: Easing.OutCubic } }
    }
    Connections {
        target: themeEditorDrawer.item
        function onCloseRequested() { drawers.themeEditorCloseRequested() }
        function onFullscreenRequested() { drawers.themeEditorFullscreenToggleRequested() }
    }
    LazyView {
        id: venueSingerDrawer

        objectName: "venueSingerDrawerLoader"
        height: parent.height // the drawer sets its own place and width
        visible: !drawers.profileLoginVisible
        eager: true
        wanted: item?.open ?? false
        sourceComponent: VenueSingerDrawer {}
        onLoaded: item.leadingOffset = Qt.binding(() => themeEditorDrawer.width)
    }
    Connections {
        target: venueSingerDrawer.item
        function onAddSingerRequested(name) { drawers.addSingerRequested(name) }
        function onManageRequested() {
            drawers.closeVenueSingers()
            drawers.singerManagementRequested()
        }
        function onCloseRequested() {
            drawers.closeVenueSingers()
            drawers.dismissed()
        }
    }
}
