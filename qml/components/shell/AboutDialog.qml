import QtQuick

OperatorDialogWindow {
    id: about

    title: "About Kest Karaoke"
    minimumWidth: 480
    minimumHeight: 240
    maximumAutoWidth: KestThemeLibrary.scaled(560)
    maximumAutoHeight: KestThemeLibrary.scaled(300)
    visible: operatorState.aboutDialogVisible
    onDismissRequested: operatorState.hideAboutDialog()

    KestIdentityPanel {
        anchors { fill: parent; margins: about.dialogMargin }
        appVersion: operatorState.appVersion
        appReleaseDate: operatorState.appReleaseDate
        versionInteractive: true
        updateAvailable: updates.updateAvailable
        panelRadius: 0
        showRail: false
        backgroundColor: operatorState.canvasColor
        textPrimaryColor: operatorState.textPrimaryColor
        textSecondaryColor: operatorState.textSecondaryColor
        trackColor: operatorState.borderColor
        fillColor: operatorState.accentColor
        onVersionRequested: {
            operatorState.hideAboutDialog()
            updates.openReview()
        }
    }
}
