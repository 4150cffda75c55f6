import QtQuick
import QtTest

TestCase {
    id: test

    name: "UpdateRepair"

    function test_closes_data() {
        return [{ tag: "mouse" }, { tag: "return", key: Qt.Key_Return }, { tag: "enter", key: Qt.Key_Enter },
                { tag: "space", key: Qt.Key_Space }]
    }
    function test_closes(data) {
        const gate = createTemporaryObject(
            Qt.createComponent("qrc:/qt/qml/KestQtQuick/qml/UpdateRepairStartup.qml"), test)
        const button = findChild(gate, "updateRepairCloseButton")
        gate.requestActivate()
        tryVerify(() => gate.active && button.activeFocus)
        if (data.key)
            keyClick(data.key)
        else
            mouseClick(button)
        tryCompare(gate, "visible", false)
    }
}
