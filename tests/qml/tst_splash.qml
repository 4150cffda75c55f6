import QtQuick
import QtTest

TestCase {
    id: test

    name: "Splash"

    function texts(item) {
        return Array.from(item.children).filter(child => child.visible)
            .reduce((all, child) => all.concat(child.text ? [child.text] : [], texts(child)), [])
    }
    function test_saysWhatIsStartingAndGoesAway() {
        const splash = createTemporaryObject(Qt.createComponent("qrc:/qt/qml/KestQtQuick/qml/StartupSplash.qml"), test,
                                             { appVersion: "1.2", appReleaseDate: "2025-01-31", animationMode: "off" })
        splash.stage = "Opening operator workspace"
        compare(texts(splash.contentItem), ["Kest Karaoke", "Version 1.2", "Released 2025-01-31", "Opening operator workspace"])
        splash.finishSplash()
        tryCompare(splash, "visible", false)
    }
}
