pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The seven fields of the loaded file: what was found, beside what will be saved.
Rectangle {
    id: pane

    property string loadedPath: ""
    property bool dirty: false
    property var detected: ({})
    /// What each control showed after the last load or save. Controls change line ends and blanks and cut long texts, so
    /// this may differ from the tag although nobody typed.
    property var untouched: ({})
    readonly property var controls: ({ artist: artistField, title: titleField, album: albumField, year: yearField,
                                       track: trackField, genre: genreField, comment: commentField })
    readonly property var tag: operatorState.fileEditorTag

    function byField(valueOf: var): var {
        const values = {}
        Object.keys(controls).forEach(key => values[key] = valueOf(key))
        return values
    }
    function show(loaded: var) {
        loadedPath = loaded.path ?? ""
        detected = byField(key => loaded[key] ?? "")
        Object.keys(controls).forEach(key => put(key, detected[key]))
        markSaved()
    }
    /// Takes what the file's name tells; empty values change nothing.
    function suggest(values: var) {
        detected = byField(key => values[key] || detected[key])
        for (const key of Object.keys(values).filter(key => values[key] && values[key] !== controls[key].text)) {
            put(key, values[key])
            dirty = true
        }
    }
    function put(key: string, text: string) {
        controls[key].text = text
        controls[key].cursorPosition = 0
    }
    function textsToSave(stored: var): var {
        return byField(key => controls[key].text === untouched[key] ? stored[key] ?? "" : controls[key].text)
    }
    function markSaved() {
        untouched = byField(key => controls[key].text)
        dirty = false
    }
    function markDirty() {
        dirty = loadedPath !== ""
    }

    component Caption: ThemeText {
        Layout.fillWidth: true
        Layout.preferredWidth: 1 // both columns are equally wide
        color: operatorState.textPrimaryColor
        font.pixelSize: KestThemeLibrary.captionPixelSize
    }
    component Captions: RowLayout {
        id: captions

        required property string text

        Layout.columnSpan: 2
        spacing: 16

        Caption { text: captions.text; color: operatorState.textSecondaryColor }
        Caption { text: captions.text }
    }
    component DetectedValue: ThemeText {
        required property string key
        readonly property string value: pane.detected[key] ?? ""

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        leftPadding: 8
        rightPadding: 8
        text: value || "-"
        color: value ? operatorState.textPrimaryColor : operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.labelPixelSize
        elide: Text.ElideRight
        maximumLineCount: 1
    }
    component DetectedComment: ScrollView {
        id: scroller

        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: 1
        Layout.preferredHeight: 40
        contentWidth: availableWidth
        clip: true

        DetectedValue {
            key: "comment"
            width: scroller.availableWidth
            topPadding: 6
            wrapMode: Text.Wrap
            maximumLineCount: 1000
        }
    }
    component Field: OperatorTextField {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.preferredHeight: Math.max(34, contentHeight + 6)
        topPadding: 2
        bottomPadding: 2
        enabled: pane.loadedPath !== ""
        onTextEdited: pane.markDirty()
    }

    radius: 6
    color: operatorState.surfaceColor

    Flickable {
        id: page

        readonly property real leastHeight: 88 + 7 * (1.2 * KestThemeLibrary.captionPixelSize + artistField.Layout.preferredHeight + 12)

        anchors { fill: parent; margins: 14 }
        contentHeight: Math.max(leastHeight, height)
        interactive: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        ScrollBar.vertical: ScrollBar { policy: page.interactive ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }

        ColumnLayout {
            width: page.width - (page.interactive ? 12 : 0)
            height: page.contentHeight
            spacing: 10

            ShownPath {
                Layout.fillWidth: true
                path: pane.loadedPath
                placeholder: "Select an MP3 file"
            }
            ThemeText {
                Layout.fillWidth: true
                text: pane.tag.karaokeProvider
                      ? "Karaoke Provider: [" + pane.tag.karaokeProvider + "] · " + (pane.tag.karaokeProviderSource || "metadata") + " · Edit in Quillmere"
                      : "Karaoke Provider: unknown · Optional custom text KARAOKE_PROVIDER"
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
                wrapMode: Text.Wrap
            }
            GridLayout {
                columns: 2
                columnSpacing: 16
                rowSpacing: 6

                Caption { text: "Detected"; font.bold: true; font.pixelSize: KestThemeLibrary.labelPixelSize }
                Caption { text: "Confirmed"; font.bold: true; font.pixelSize: KestThemeLibrary.labelPixelSize }
                Captions { text: "Artist" }
                DetectedValue { key: "artist" }
                Field { id: artistField; objectName: "artistField"; Accessible.name: "Artist" }
                Captions { text: "Title" }
                DetectedValue { key: "title" }
                Field { id: titleField; objectName: "titleField"; Accessible.name: "Title" }
                Captions { text: "Album" }
                DetectedValue { key: "album" }
                Field { id: albumField; objectName: "albumField"; Accessible.name: "Album" }
                Captions { text: "Year" }
                DetectedValue { key: "year" }
                Field { id: yearField; Accessible.name: "Year" }
                Captions { text: "Track" }
                DetectedValue { key: "track" }
                Field { id: trackField; Accessible.name: "Track" }
                Captions { text: "Genre" }
                DetectedValue { key: "genre" }
                Field { id: genreField; Accessible.name: "Genre" }
                Captions { text: "Comment" }
                DetectedComment {}
                ScrollView {
                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    Layout.preferredWidth: 1
                    Layout.preferredHeight: 40

                    OperatorTextArea {
                        id: commentField

                        objectName: "commentField"
                        enabled: pane.loadedPath !== ""
                        wrapMode: TextEdit.Wrap
                        font.pixelSize: KestThemeLibrary.labelPixelSize
                        Accessible.name: "Comment"
                        onTextChanged: pane.markDirty()
                    }
                }
            }
        }
    }
}
