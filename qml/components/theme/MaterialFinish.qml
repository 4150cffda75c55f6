pragma ComponentBehavior: Bound
import QtQuick

/// What a `ThemeMaterial` shows: the still picture of its finish, the texture over it and the moving light on top.
Item {
    id: finish

    required property Item owner
    readonly property alias texture: textureFinish

    function repaint() { still.requestPaint() }

    FinishPicture {
        id: still

        anchors.fill: parent
        visible: finish.owner.shine > 0 || finish.owner.trimAlpha > 0 || finish.owner.bevelAlpha > 0 || finish.owner.wear > 0
        cornerRadius: finish.owner.cornerRadius
        rail: finish.owner.rail
        headerHeight: finish.owner.headerHeight
        pressed: finish.owner.pressed
        shine: finish.owner.shine
        roughness: finish.owner.roughness
        thickness: finish.owner.thickness
        trim: finish.owner.trim
        trimAlpha: finish.owner.trimAlpha
        bevel: finish.owner.bevel
        bevelAlpha: finish.owner.bevelAlpha
        highlight: finish.owner.highlight
        highlightHeight: finish.owner.highlightHeight
        wear: finish.owner.wear
    }
    ThemeTexture {
        id: textureFinish

        anchors.fill: parent
        cornerRadius: finish.owner.cornerRadius
        rail: finish.owner.rail
        headerHeight: finish.owner.headerHeight
        strengthMultiplier: finish.owner.layerLift
        contrastMultiplier: finish.owner.materialLayer === "active" ? 1.18 : finish.owner.materialLayer === "raised" ? 1.05 : 0.9
    }

    Loader {
        anchors.fill: parent
        active: finish.owner.liveAmplitude > 0
        sourceComponent: ThemeSweep { owner: finish.owner }
    }
}
