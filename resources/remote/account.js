// The singer's optional account. The browser calls that service itself, and only with a token or after a tap.

const accountSite = "tallowsound.example";
const accountService = "https://accounts." + accountSite;

let accountToken = "";
let accountUser = null;

const venueKey = () => (scope.profileId || "default") + ":" + (scope.venueId || "default");

// A browser that keeps nothing throws; the session then lasts as long as the page.
function loadAccountSession() {
  try {
    accountToken = localStorage.getItem("kestAccountToken") || "";
    accountUser = JSON.parse(localStorage.getItem("kestAccountUser"));
  } catch {
    accountUser = null;
  }
  showAccount();
}

function storeAccountSession(token, user) {
  accountToken = token || "";
  accountUser = user || null;
  try {
    for (const [key, value] of [["kestAccountToken", token], ["kestAccountUser", user && JSON.stringify(user)]])
      value ? localStorage.setItem(key, value) : localStorage.removeItem(key);
  } catch {}
  showAccount();
}

function showAccount() {
  if (accountUser?.email)
    $("accountEmail").value = accountUser.email;
  $("accountState").textContent = accountToken ? "Connected" : "Optional";
  $("accountLogout").disabled = !accountToken;
  show("accountStatus", accountToken && accountUser ? "Signed in as " + accountUser.email
                                                    : "Log in with email to pull " + accountSite + " favorites into this venue page.");
}

// What the account answered; null without a token and after any failure. The venue's page works without it.
async function callAccount(path, body) {
  if (!accountToken)
    return null;
  try {
    const answer = await call(accountService + path, body, { Authorization: "Bearer " + accountToken });
    if (answer.status === 401)
      storeAccountSession("", null);
    return answer.ok ? answer.data : null;
  } catch {
    return null;
  }
}

async function sendMagicLink() {
  const email = $("accountEmail").value.trim();
  if (!email)
    return show("accountStatus", "Enter your email address", "error");
  try {
    const { ok, data } = await call(accountService + "/auth/magic-link", { email, displayName: remoteUser?.singer ?? "" });
    show("accountStatus", data.message || "Check your email for a Kest login code", ok ? "ok" : "error");
  } catch {
    show("accountStatus", "Kest account login is unavailable", "error");
  }
}

async function verifyMagicCode() {
  const email = $("accountEmail").value.trim(), code = $("accountCode").value.trim();
  if (!email || !code)
    return show("accountStatus", "Enter your email and magic code", "error");
  try {
    const { ok, data } = await call(accountService + "/auth/verify", { email, code });
    if (!ok || !data.token)
      return show("accountStatus", data.message || "Login failed", "error");
    storeAccountSession(data.token, data.user);
  } catch {
    return show("accountStatus", "Kest account login is unavailable", "error");
  }
  $("accountCode").value = "";
  show("accountStatus", "Kest account connected", "ok");
  syncPendingPin();
  loadFavorites();
}

function linkSinger() {
  const { profileName, venueName } = scope;
  return remoteUser && callAccount("/account/singers/link", { venueKey: venueKey(), profileName, venueName, singerName: remoteUser.singer });
}

// A PIN change that the singer asked for at the account waits there until the next visit here.
async function syncPendingPin() {
  const user = remoteUser;
  if (!accountToken || !user)
    return;
  await linkSinger();
  const queued = await callAccount("/account/singers/pin?venueKey=" + encodeURIComponent(venueKey())
                                   + "&singerName=" + encodeURIComponent(user.singer));
  if (queued?.pending !== true || !queued.pin || user !== remoteUser)
    return;
  const pin = String(queued.pin);
  try {
    if (await replacePin(pin, pin, "Your queued PIN change was applied", "Pending PIN could not be applied"))
      callAccount("/account/singers/pin/applied", { id: queued.id, revision: queued.revision });
  } catch {}
}

async function accountFavorites() {
  const rows = (await callAccount("/account/favorites?venueKey=" + encodeURIComponent(venueKey())))?.favorites;
  return Array.isArray(rows) ? rows.map(row => ({ ...row, available: true, fromAccount: true })) : [];
}

function recordFavorite(song) {
  callAccount("/account/favorites", {
    venueKey: venueKey(), songId: songIdOf(song), title: song.title || "", artist: song.artist || "", path: song.path || "",
  });
}

for (const place of document.querySelectorAll("[data-site]"))
  place.textContent = accountSite;
for (const link of document.querySelectorAll("a[data-page]"))
  Object.assign(link, { href: accountService + "/" + link.dataset.page, target: "_blank", rel: "noopener noreferrer" });
$("sendMagicLink").onclick = oneAtATime(sendMagicLink);
$("accountLogin").onclick = oneAtATime(verifyMagicCode);
$("accountLogout").onclick = () => {
  storeAccountSession("", null);
  loadFavorites();
};
