import QtQuick
import QtTest
import KestQtQuick

// The windows of profiles and venues, while the night goes on around them.
TestCase {
    id: test

    name: "Profiles"
    when: windowShown

    Component { id: profilesWindow; DJProfilesDialog {} }
    Component { id: venuesWindow; DJVenuesDialog {} }
    Component { id: chooser; ProfileLoginPanel {} }
    Component { id: operatorWindow; Main {} }
    Component { id: spy; SignalSpy {} }
    SignalSpy { id: accepted; signalName: "accepted" }

    function find(item, matches) {
        if (!item.visible)
            return null
        return matches(item) ? item : item.children.map(child => find(child, matches)).find(found => found) ?? null
    }
    function shown(window, text) {
        const root = window.contentItem.parent ?? window.contentItem
        const lookUp = () => find(root, item => item.text === text || item.placeholderText === text)
        tryVerify(lookUp, 5000, text)
        waitForItemPolished(window.contentItem)
        return lookUp()
    }
    function click(window, text) {
        shown(window, text)
        waitForPolish(window)
        mouseClick(shown(window, text))
    }
    function names(rows) {
        return rows.map(row => row.name)
    }

    function init() {
        operatorState.createDJProfile("Ann", "secret")
        operatorState.createDJProfile("Bo", "")
    }
    function cleanup() {
        operatorState.hideProfilesDialog()
        while (operatorState.djProfileRows.length > 1)
            operatorState.deleteDJProfile(1, "secret")
        night.clear()
    }

    function test_deleteMeansTheProfileThatWasHighlighted() {
        const window = createTemporaryObject(profilesWindow, test)
        operatorState.showProfilesDialog()
        click(window, "Ann")
        shown(window, "Current password to save or delete").text = "secret"
        night.sing("Early")
        click(window, "More")
        click(window, "Delete Profile...")
        night.sing("Late")
        click(window, "Yes")
        tryVerify(() => operatorState.djProfileRows.length === 2)
        compare(names(operatorState.djProfileRows), ["Default", "Bo"])
    }

    function test_venueKeepsHighlightAndTypedName() {
        operatorState.createDJVenue(2, "First", "")
        operatorState.createDJVenue(2, "Second", "")
        operatorState.loadActiveDJVenue(0)
        const window = createTemporaryObject(venuesWindow, test)
        window.showVenues()
        click(window, "Second")
        shown(window, "Venue name").text = "Renamed"
        night.sing("Late")
        click(window, "Save Current")
        compare(names(operatorState.activeDJVenueRows), ["First", "Renamed"])
    }

    function test_returnAloneGoesOnWithTheLastProfile() {
        const window = createTemporaryObject(chooser, test)
        accepted.target = window
        accepted.clear()
        window.visible = true
        tryVerify(() => window.active && window.activeFocusItem?.profile?.name === "Bo")
        shown(window, "Choose a profile to continue. Bo is preselected.")
        keyClick(Qt.Key_Return)
        compare(accepted.count, 1)
        compare(operatorState.profileName, "Bo")
    }

    function test_onlyAProfileDismissesTheChooser() {
        const window = createTemporaryObject(chooser, test)
        window.visible = true
        tryVerify(() => window.active)
        for (const key of [Qt.Key_Q, Qt.Key_Escape])
            keyClick(key, key === Qt.Key_Q ? Qt.ControlModifier : Qt.NoModifier)
        window.close()
        verify(window.visible)
        tryVerify(() => window.activeFocusItem?.profile?.name === "Bo")
    }

    function test_thePasswordOfThePreselectedProfileCanBeTypedAtOnce() {
        operatorState.loadDJProfile(1, "secret")
        const window = createTemporaryObject(chooser, test)
        accepted.target = window
        accepted.clear()
        window.visible = true
        const isReady = () => window.active && window.activeFocusItem?.placeholderText === "Password"
        tryVerify(isReady)
        keyClick(Qt.Key_Backtab)
        keyClick(Qt.Key_Escape)
        tryVerify(isReady)
        for (const letter of "secret")
            keyClick(letter)
        keyClick(Qt.Key_Return)
        compare(accepted.count, 1)
    }

    function test_chooserByKeysAlone() {
        operatorState.loadDJProfile(0, "")
        const window = createTemporaryObject(chooser, test)
        accepted.target = window
        accepted.clear()
        window.visible = true
        tryVerify(() => window.active && window.activeFocusItem?.profile?.name === "Default")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Right)
        keyClick("x")
        keyClick(Qt.Key_Return)
        shown(window, "Profile password is incorrect")
        compare(accepted.count, 0)
        for (const letter of "secret")
            keyClick(letter)
        keyClick(Qt.Key_Return)
        compare(accepted.count, 1)
        compare(operatorState.profileName, "Ann")
    }

    function test_returnPressedTwiceAnswersOnce() {
        const window = createTemporaryObject(chooser, test)
        window.accepted.connect(() => window.visible = false)
        accepted.target = window
        for (const answer of [window.chooseProfile, window.createProfile]) {
            accepted.clear()
            window.visible = true
            answer()
            answer()
            compare(accepted.count, 1)
        }
    }

    function test_returnPressesTheChoosersButtons() {
        operatorState.loadDJProfile(0, "")
        const window = createTemporaryObject(chooser, test)
        window.visible = true
        tryVerify(() => window.active && window.activeFocusItem?.profile?.name === "Default")
        for (const key of [Qt.Key_Backtab, Qt.Key_Return, Qt.Key_C, Qt.Key_Tab, Qt.Key_Tab, Qt.Key_Return])
            keyClick(key)
        compare(operatorState.profileName, "c")
    }

    function test_returnInTheListChoosesBesideTheCreateForm() {
        const window = createTemporaryObject(chooser, test)
        accepted.target = window
        accepted.clear()
        window.visible = true
        click(window, "New Profile")
        tryVerify(() => window.activeFocusItem?.placeholderText === "Profile name")
        keyClick(Qt.Key_Left)
        keyClick(Qt.Key_Return)
        compare(accepted.count, 1)
        compare(names(operatorState.djProfileRows), ["Default", "Ann", "Bo"])
    }

    function test_aDoubleClickCreatesOneProfile() {
        const window = createTemporaryObject(chooser, test)
        window.visible = true
        click(window, "New Profile")
        shown(window, "Profile name").text = "Cy"
        waitForPolish(window)
        mouseDoubleClickSequence(shown(window, "Create Profile"))
        compare(names(operatorState.djProfileRows), ["Default", "Ann", "Bo", "Cy"])
    }

    function test_aSlipInTheVenuesMenuEndsNoNight() {
        const window = createTemporaryObject(operatorWindow, test)
        operatorState.createDJVenue(2, "First", "")
        operatorState.createDJVenue(2, "Second", "")
        night.sing("Ann")
        const venues = window.menuBar.menuAt(1).menuAt(1)
        const question = findChild(window, "venueConfirmation")
        venues.aboutToShow()
        for (const venue of [2, 1]) {
            venues.itemAt(venue).triggered()
            tryVerify(() => question.opened)
            compare(operatorState.activeDJVenueName, "Second")
            compare(night.singers(), ["Ann"])
            if (venue === 2)
                question.reject()
            else
                question.accept()
            tryVerify(() => !question.visible)
        }
        compare(operatorState.activeDJVenueName, "First")
        compare(night.singers(), [])
        venues.itemAt(2).triggered()
        compare(operatorState.activeDJVenueName, "Second")
    }

    function test_theLoadedVenueBringsItsLastNightIntoAnEmptyEvent() {
        const window = createTemporaryObject(operatorWindow, test)
        night.sing("Ann")
        operatorState.createDJVenue(2, "First", "")
        night.clear()
        const venues = window.menuBar.menuAt(1).menuAt(1)
        venues.aboutToShow()
        venues.itemAt(1).triggered()
        compare(night.singers(), ["Ann"])
    }

    function test_anEmptyNightLeavesAVenuesNight() {
        night.sing("Ann")
        operatorState.createDJVenue(2, "First", "")
        night.clear()
        const window = createTemporaryObject(venuesWindow, test)
        window.showVenues()
        shown(window, "Venue name").text = "Anchor"
        click(window, "Save Current")
        tryCompare(operatorState.activeDJVenueRows[0], "name", "Anchor")
        compare(operatorState.activeDJVenueRows[0].singerCount, 1)
    }

    function test_aVenuesNameIsNoMarkupInTheMenu() {
        failOnWarning(/img tag|Cannot open/)
        const window = createTemporaryObject(operatorWindow, test)
        operatorState.createDJVenue(2, "<img src=x>", "")
        const venues = window.menuBar.menuAt(1).menuAt(1)
        venues.aboutToShow()
        verify(venues.itemAt(1).contentItem.text.endsWith("<img src=x>"))
    }
}
