"""A singer's night on the page: singer_page.py PORT. KEEP=FOLDER keeps pictures there."""
import os
import sys

sys.dont_write_bytecode = True
from browser import Browser

PAGE = f"http://127.0.0.1:{sys.argv[1]}/"
MARKUP = "<img src=x onerror=alert(1)>"

# Plays the account service, and can hold back an answer, or replace that to a search.
WRAP_FETCH = """
const fetchFromVenue = window.fetch;
Object.assign(window, { accountCalls: [], searches: {}, account: {
  "/auth/verify": { token: "secret", user: { email: "ann@example.org" } },
  "/account/favorites": { favorites: [{ songId: 2, title: "Hello World", path: "/songs/Hello World.mp3" }] },
  "/account/singers/pin": { pending: true, pin: "333333", id: 7, revision: 1 },
} });
const answer = (body, status) => new Response(JSON.stringify(body), { status });
window.fetch = async (address, options) => {
  const url = new URL(address, location), search = url.searchParams.get("q");
  if (url.origin !== location.origin) {
    accountCalls.push(url.pathname);
    return window.expired ? new Response("", { status: 401 }) : answer(account[url.pathname] ?? {}, 200);
  }
  if (search === "busy")
    return answer({ status: "busy", message: "Loading the library" }, 503);
  const response = await fetchFromVenue(address, options);
  if (search !== "hello wor" && url.pathname !== window.slow)
    return response;
  const body = await response.json();
  await new Promise(release => searches.release = release);
  return { ok: true, status: 200, json: async () => (setTimeout(() => searches.delivered = true), body) };
};
"""


def dj(wish):
    print(wish, flush=True)
    input()


def look(phone, name, at="header"):
    assert phone.run("return document.documentElement.scrollWidth") <= 360, f"{name} scrolls sideways"
    assert phone.run("return document.images.length") == 0, f"a text became markup in {name}"
    if keep := os.environ.get("KEEP"):
        phone.run(f"document.querySelector('{at}').scrollIntoView()")
        phone.picture(f"{keep}/{name}.png")


def visit(phone):
    phone.open(PAGE)
    phone.reads("#venueName", "Default Venue")
    phone.run(WRAP_FETCH)


def claim(phone):
    look(phone, "login")
    phone.click("#showCreate")
    phone.type("#createName", MARKUP)
    phone.reads("#nameStatus", "That singer name is available")
    phone.type("#createCode", "\u0661\u06f2a\uff134 56")
    phone.type("#confirmCode", "123457")
    phone.click("#create")
    phone.reads("#createStatus", "The confirmation code does not match")
    look(phone, "create", "#createPanel")
    phone.type("#confirmCode", "123456")
    phone.click("#create")
    phone.reads("#signedIn", "Signed in as " + MARKUP)
    phone.reads("#favoritesStatus", "No favorites yet. Connect a Kest account or search below to request a song.")
    phone.expect("$('query').getBoundingClientRect().top >= 0 && $('query').getBoundingClientRect().bottom < innerHeight")
    look(phone, "signed-in", "#requestPanel")


def search(phone):
    for text, status in [("he", "Type at least three characters"), ("busy", "Loading the library"), ("WWW", "1 results")]:
        phone.type("#query", text)
        phone.reads("#status", status)
    look(phone, "long-title", "#query")

    phone.type("#query", "hello wor")
    phone.expect("'release' in searches")
    phone.type("#query", "Hello, Again")
    phone.reads("#results .muted", "Hello, Again.mp3")
    phone.run("searches.release()")
    phone.expect("searches.delivered")
    phone.reads("#results .muted", "Hello, Again.mp3")


def request(phone):
    dj("reload library")
    phone.click("#refreshFavorites")  # brings the new revision, which is not that of the result
    phone.expect("!$('favoritesStatus').textContent.startsWith('Loading')")
    phone.click("#results button")
    phone.reads("#status", "Search result expired, please search again")

    phone.type("#query", "onerror")
    phone.reads("#results .muted", MARKUP + ".mp3")
    dj("PIN 654321")
    phone.click("#results button")
    phone.reads("#status", "The DJ cannot add this song. Tap Switch Singer and log in again.")
    phone.expect("$('status').className", "status error")
    dj("PIN 123456")
    phone.click("#results button")
    phone.reads("#results button", "Requested")
    dj("add")
    phone.click("#refreshFavorites")
    phone.reads("#activitySummary", "1 performances in the last year")
    phone.click("#favorites button")
    look(phone, "favorites", "#favoritesPanel")
    phone.click("#requestSelected")
    phone.reads("#requestSelected", "Requested")


def change_pin_and_return(phone):
    phone.type("#newPin", "222222")
    phone.type("#confirmPin", "222222")
    phone.click("#changePin")
    phone.reads("#pinStatus", "Singer PIN changed")
    phone.expect("accountCalls", [])
    visit(phone)
    phone.expect("[$('loginName').value, $('loginCode').value, $('requestPanel').hidden]", [MARKUP, "222222", True])
    phone.click("#login")
    phone.reads("#favoritesCount", "1")


def connect_account(phone):
    phone.type("#accountEmail", "ann@example.org")
    phone.click("#sendMagicLink")
    phone.reads("#accountStatus", "Check your email for a Kest login code")
    phone.type("#accountCode", "42")
    phone.click("#accountLogin")
    phone.reads("#pinStatus", "Your queued PIN change was applied")
    phone.expect("accountCalls.includes('/account/singers/pin/applied') && document.cookie.includes('333333')")
    phone.reads("#favorites .muted", "Kest account favorite")
    phone.click("#favorites button")
    phone.run("window.slow = '/api/queue'")
    phone.click("#requestSelected")
    phone.expect("'release' in searches")
    phone.click("#favorites button:last-child")
    phone.run("searches.release()")
    phone.reads("#favoritesStatus", f"Remote request from {MARKUP} for Hello World")
    phone.expect("[$('requestSelected').textContent, $('requestSelected').disabled]", ["Request selected", False])

    phone.run("window.slow = ''")
    phone.click("#favorites button")
    phone.click("#requestSelected")
    phone.reads("#requestSelected", "Requested")

    phone.run("window.expired = true")
    phone.click("#refreshFavorites")
    phone.reads("#accountState", "Optional")
    phone.type("#newPin", "12")
    phone.click("#switchSinger")
    phone.expect("[document.cookie, localStorage.length, $('loginCode').value]", ["", 0, ""])
    phone.type("#loginCode", "333333")
    phone.click("#login")
    phone.reads("#pinStatus", "Change the PIN for this venue singer login.")
    phone.expect("$('newPin').value", "")


with Browser() as browser:
    for step in (visit, claim, search, request, change_pin_and_return, connect_account):
        step(browser)
