import QtQuick

/// The venue's logins for one view. They may be thousands, so they are copied only when they have changed, and only while
/// the view is shown.
QtObject {
    required property bool shown
    property var rows: []

    readonly property int wantedRevision: shown ? operatorState.remoteSingerRowsRevision : -1
    property int revision: -1

    /// For whoever cannot wait for the binding.
    function catchUp() {
        if (revision === operatorState.remoteSingerRowsRevision)
            return
        revision = operatorState.remoteSingerRowsRevision
        rows = Array.from(operatorState.remoteSingerRows)
    }
    /// The position that the operator state's calls take; -1 when the login is gone. A phone's claim can shift it at any time.
    function indexOf(key: string): int {
        catchUp()
        return rows.findIndex(row => row.key === key)
    }

    onWantedRevisionChanged: if (wantedRevision >= 0) catchUp()
    Component.onCompleted: if (shown) catchUp()
}
