import QtQuick
import QtTest

TestCase {
    name: "Module"

    function test_mainDocumentIsThere() {
        const component = Qt.createComponent("qrc:/qt/qml/KestQtQuick/qml/Main.qml")
        compare(component.status, Component.Ready, component.errorString())
    }
}
