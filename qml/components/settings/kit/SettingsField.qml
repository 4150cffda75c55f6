import QtQuick

/// Shows a stored text and hands over what was typed in its place. Passing through it commits nothing, and what is
/// refused gives way to the stored text.
OperatorTextField {
    /// A string notifies only when it differs, so typing survives every other change of the operator state.
    required property string storedText

    signal committed(string text)

    function commit() {
        if (text !== storedText)
            committed(text)
        text = Qt.binding(() => storedText)
    }

    text: storedText
    autoScroll: activeFocus // At rest a long text shows its beginning.
    onEditingFinished: commit()
}
