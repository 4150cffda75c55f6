import QtQuick

Window {
    visible: true
    width: 1280
    height: 820
    title: "Kest"
}
