import QtQuick
import QtQuick.Layouts

/// The size of the library's pages, and the way from one to the next.
RowLayout {
    id: paging

    readonly property int page: operatorState.library.page
    readonly property int pageCount: operatorState.library.pageCount

    component Arrow: OperatorButton {
        Layout.preferredWidth: Math.max(38, implicitWidth)
        Layout.preferredHeight: 40
    }

    objectName: "libraryPagination"
    spacing: 8

    Item { Layout.fillWidth: true }
    ThemeText {
        text: "Rows per page"
        color: operatorState.textSecondaryColor
    }
    OperatorComboBox {
        id: pageSizeChoice

        readonly property int pageSize: operatorState.library.pageSize

        objectName: "libraryPageSize"
        Layout.preferredWidth: Math.max(86, 3 * font.pixelSize + 62)
        Layout.preferredHeight: 40
        model: operatorState.library.pageSizeOptions
        currentIndex: count > 0 ? Math.max(0, find(String(pageSize))) : 0
        Accessible.name: "Results per page"
        onActivated: index => operatorState.library.pageSize = Number(textAt(index))
    }
    Arrow {
        text: "<"
        enabled: paging.page > 1
        helpText: "Previous results page"
        onClicked: operatorState.library.goToPage(paging.page - 1)
    }
    ThemeText {
        leftPadding: 6
        rightPadding: 6
        text: "Page " + paging.page + " of " + paging.pageCount
        color: operatorState.textPrimaryColor
    }
    Arrow {
        objectName: "libraryNextPage"
        text: ">"
        enabled: paging.page < paging.pageCount
        helpText: "Next results page"
        onClicked: operatorState.library.goToPage(paging.page + 1)
    }
}
