import QtQuick
import "AuditTexts.js" as AuditTexts

/// A line of outside text with the searched words marked. Rich text is never elided, so it is cut before it is marked.
ReportLabel {
    id: label

    required property string plain
    required property var words
    required property color markColor
    required property color markTextColor
    readonly property string line: plain.replace(/[\r\n\t\u2028\u2029]/g, " ")

    /// The format and the text change together: in between, a name must never be read as markup.
    readonly property var content: {
        const ranges = AuditTexts.markedRanges(line, words)
        if (ranges.length === 0)
            return { format: Text.PlainText, text: line }
        const fitting = bold.font ? bold.elidedText(line, Text.ElideRight, width) : line // names the font, to follow it
        return { format: Text.RichText, text: AuditTexts.highlightedText(fitting, ranges, markColor, markTextColor) }
    }

    onContentChanged: {
        if (textFormat !== content.format) {
            text = ""
            textFormat = content.format
        }
        text = content.text
    }

    FontMetrics {
        id: bold

        font { family: label.font.family; pixelSize: label.font.pixelSize; bold: true }
    }
}
