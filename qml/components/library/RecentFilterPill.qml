import QtQuick

/// Whether songs that were sung lately are left out.
SearchFilterPill {
    leastWidth: 138
    label: operatorState.library.recentFilter === "Recently Hide" ? "Hide recent" : "Show recent"
}
