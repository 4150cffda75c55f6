import QtQuick
import QtTest
import KestQtQuick

// The DJ's side of the singers' phones, which keep sending while the DJ works.
TestCase {
    id: test

    name: "Phones"
    when: windowShown

    property var window: null

    Component { id: operatorWindow; Main {} }

    function claim(name) {
        compare(night.phone("/api/singer", { singer: name, code: "123456", confirmCode: "123456" }), 201)
    }
    function request(singer, title) { night.phone("/queue", { singer, singerCode: "123456", title }) }
    function login(name) { return operatorState.remoteSingerRows.find(row => row.name === name) }
    function requested() { return operatorState.remoteQueueRequestRows.map(row => row.title) }
    function shown(root, name) {
        let item = null
        tryVerify(() => (item = findChild(root.contentItem ?? root, name) ?? findChild(root, name))?.visible, 10000, name)
        waitForItemPolished(item.Window.window)
        return item
    }
    function toolWindow(loader) {
        const view = findChild(window, loader)
        tryVerify(() => view.item?.visible, 20000)
        waitForRendering(view.item.contentItem)
        activate(view.item)
        return view.item
    }
    function activate(target) {
        target.requestActivate()
        tryVerify(() => operatorState.focusedWindow === target)
    }
    function type(field, text) {
        mouseClick(field)
        for (const character of text)
            keyClick(character)
    }

    function init() {
        window = createTemporaryObject(operatorWindow, test)
        waitForRendering(window.contentItem)
        activate(window)
    }
    function cleanup() {
        operatorState.hideRemoteQueue()
        operatorState.hideRemoteSingerManagement()
        operatorState.clearRemoteQueueRequests()
        night.clear()
        while (operatorState.remoteSingerRows.length > 0)
            operatorState.deleteRemoteSinger(0)
    }

    function button(item, text) {
        return item.commandText === text && item.visible ? item
             : Array.from(item.children).map(child => button(child, text)).find(found => found)
    }
    function test_addAndDenyInThePlaybackPanel() {
        const panel = findChild(window, "playbackPanel")
        night.song("Wanted")
        claim("Ann")
        request("Ann", "Wanted")
        operatorState.showRemoteRequests()
        tryVerify(() => button(panel, "Add") !== undefined)
        waitForItemPolished(window)
        mouseMove(button(panel, "Add"))
        mouseClick(button(panel, "Add"))
        compare(night.queued(0), ["Wanted"])

        mouseMove(window.contentItem, 5, 300)
        request("Stranger", "Wanted")
        tryVerify(() => button(panel, "Deny") !== undefined)
        verify(!button(panel, "Deny").enabled, "the pointer may be on its way to the row that was here")
        tryVerify(() => button(panel, "Deny").enabled)
        verify(!button(panel, "Add"))
        mouseClick(button(panel, "Deny"))
        compare(operatorState.remoteQueueRequestRows.map(row => row.state), ["denied", "queued"])
        operatorState.showLyrics()
    }

    function test_newRequestsWaitForThePointer() {
        const panel = findChild(window, "playbackPanel")
        const shows = title => {
            const row = item => item.request?.title === title || Array.from(item.children).some(row)
            return row(panel)
        }
        night.song("Wanted")
        claim("Ann")
        request("Ann", "Wanted")
        operatorState.showRemoteRequests()
        tryVerify(() => button(panel, "Add") !== undefined)
        waitForItemPolished(window)
        const add = button(panel, "Add"), place = add.mapToItem(null, 0, 0)
        mouseMove(add)
        request("Bo", "Unknown")
        compare(operatorState.remoteQueueRequestRows.length, 2)
        mouseMove(add, 3, 3)
        waitForItemPolished(window)
        verify(add.enabled && !shows("Unknown"))
        compare(add.mapToItem(null, 0, 0), place)
        tryVerify(() => shows("Unknown"), 10000, "the pointer lies still")

        mouseMove(add)
        tryVerify(() => add.enabled)
        request("Bo", "Also unknown")
        mouseClick(add)
        compare(night.queued(0), ["Wanted"])
        verify(!shows("Also unknown"))
        mouseMove(window.contentItem, 5, 300)
        tryVerify(() => shows("Also unknown"), 3000, "the pointer has left")
        operatorState.showLyrics()
    }

    function test_scrolledRequestsStayAnswerable() {
        for (let i = 0; i < 8; ++i)
            request("Bo", "Unknown " + i)
        operatorState.showRemoteRequests()
        tryVerify(() => button(findChild(window, "playbackPanel"), "Deny") !== undefined)
        waitForItemPolished(window)
        let list = button(findChild(window, "playbackPanel"), "Deny")
        while (list.contentY === undefined)
            list = list.parent
        mouseMove(window.contentItem, 5, 300)
        list.positionViewAtEnd()
        request("Bo", "Unknown")
        tryCompare(list, "count", 9)
        verify(button(list, "Deny").enabled, "no row in sight has moved")
        operatorState.showLyrics()
    }

    function test_menuStaysWithItsRequest() {
        night.song("Waiting")
        request("Ann", "Waiting")
        request("Bo", "Arrives later")
        operatorState.showRemoteQueue()
        const panel = toolWindow("remoteQueueLoader"), list = shown(panel, "remotePolishList")
        verify(shown(list, "remoteRequestRow0").height <= 52)
        mouseClick(shown(list, "remoteRequestActions0"))
        tryVerify(() => panel.childDialogOpen)
        night.song("Arrives later")
        request("Cy", "Unknown")
        mouseClick(shown(panel, "remoteRequestRetry0"))
        compare(requested(), ["Arrives later", "Unknown", "Waiting"])
        compare(operatorState.remoteQueueRequestRows[0].state, "pending")

        tryVerify(() => !panel.childDialogOpen && list.model[0].title === "Arrives later" && findChild(list, "remoteRequestActions2"))
        mouseClick(findChild(list, "remoteRequestActions2"))
        verify(!panel.childDialogOpen, "the click may have been meant for the row that was here")
        tryVerify(() => findChild(list, "remoteRequestActions2").enabled)
        mouseClick(shown(list, "remoteRequestActions2"))
        verify(!findChild(panel, "remoteRequestRetry2").visible)
        request("Di", "Newest")
        mouseClick(shown(panel, "remoteRequestDismiss2"))
        compare(requested(), ["Newest", "Arrives later", "Unknown"])

        mouseClick(shown(panel, "remoteQueueClear"))
        panel.dismissRequested()
        verify(panel.visible && requested().length === 3, "only the question went")
        list.model = [list.model[0], list.model[0]]
        compare(list.count, 2)
    }

    function test_listKeepsItsPlaceWhenARequestArrives() {
        for (let i = 0; i < 30; ++i)
            request("Ann", "Unknown " + i)
        operatorState.showRemoteQueue()
        const list = shown(toolWindow("remoteQueueLoader"), "remotePolishList")
        list.contentY = 400
        request("Bo", "Unknown")
        tryCompare(list, "count", 31)
        compare(list.contentY - list.originY, 400)
    }

    function test_editsStayWithTheirLogin() {
        for (const name of ["constructor", "Mia", "Zoe"])
            claim(name)
        operatorState.showRemoteSingerManagementForSinger("MIA")
        const dialog = toolWindow("remoteSingerManagementLoader"), pin = shown(dialog, "remoteSingerPin")
        compare(dialog.selectedRow.name, "Mia")
        type(pin, "65x4")
        claim("Abe")
        type(pin, "321")
        type(shown(dialog, "remoteSingerPinAgain"), "654321")
        mouseClick(shown(dialog, "remoteSingerChangePin"))
        compare(night.phone("/api/singer/login", { singer: "Mia", code: "654321" }), 200)
        compare(pin.text, "")

        const tags = shown(dialog, "remoteSingerTags")
        type(tags, "rock,duets")
        claim("Ada")
        const zoe = () => shown(dialog, "remoteSingerRow" + operatorState.remoteSingerRows.findIndex(row => row.name === "Zoe"))
        tryVerify(() => zoe().login?.name === "Zoe") // the window hears of a claim within a second
        mouseClick(zoe())
        compare([dialog.selectedRow.name, tags.text, login("Mia").tagText, login("Zoe").tagText], ["Zoe", "", "rock, duets", ""])

        mouseClick(shown(dialog, "remoteSingerDelete"))
        const question = findChild(dialog, "remoteSingerDeleteConfirmation")
        tryVerify(() => question.opened)
        claim("Al")
        question.accept()
        verify(!login("Zoe"))
        compare(operatorState.remoteSingerRows.length, 5)
    }

    function test_manageShowsNobodyElse() {
        claim("Abe")
        operatorState.showRemoteSingerManagementForSinger("Mia")
        const dialog = toolWindow("remoteSingerManagementLoader")
        compare(dialog.selectedRow, null)
        claim("Bo")
        shown(dialog, "remoteSingerRow1")
        compare(dialog.selectedRow, null)
        claim("Mia")
        tryVerify(() => dialog.selectedRow?.name === "Mia")
    }

    function test_escapeHidesTheLoginsWhereverTheFocusIs() {
        for (const ownFocus of [true, false]) {
            operatorState.showRemoteSingerManagement()
            const dialog = toolWindow("remoteSingerManagementLoader")
            activate(ownFocus ? dialog : window)
            keyClick(Qt.Key_Escape)
            verify(!dialog.visible, "own focus: " + ownFocus)
        }
    }

    function test_drawerFiltersAndItsRowsJoinTheRotation() {
        for (const name of ["Alan", "Bea", "Cy"])
            claim(name)
        operatorState.setRemoteSingerTags(1, "Salsa")
        operatorState.setRemoteSingerVenueRegular(2, true)
        const drawer = findChild(window, "venueSingerDrawer"), names = () => drawer.filteredRows.map(row => row.name)
        drawer.open = true
        tryCompare(drawer, "width", 320)
        compare(names(), ["Cy"])

        const row = shown(drawer, "venueSingerRow0"), rotation = findChild(window, "singersPanel")
        mousePress(row, 60, 30)
        mouseMove(row, 80, 30)
        verify(row.dragActive)
        mouseRelease(row, 80, 30)
        compare(night.singers(), [], "dropped on the drawer")
        mousePress(row, 60, 30)
        mouseMove(row, 80, 30)
        claim("Abe")
        operatorState.setRemoteSingerVenueRegular(0, true)
        mouseMove(rotation, rotation.width / 2, rotation.height / 2 - 5)
        mouseMove(rotation)
        mouseRelease(rotation)
        compare(night.singers(), ["Cy"])
        compare(row.dragKind, "blockedVenueSinger")

        findChild(drawer, "venueSingerRegularsOnly").checked = false
        findChild(drawer, "venueSingerSearch").text = " AL "
        compare(names(), ["Alan", "Bea"])
        findChild(drawer, "venueSingerTagFilter").text = "sa"
        compare(names(), ["Bea"])
    }
}
