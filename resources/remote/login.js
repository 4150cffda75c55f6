// The singer's login at this venue. The service keeps no session, so name and PIN go with every request.

const loginCookie = "kestRemoteLogin";
const beginNameCheck = latestOnly();

// Arabic, Persian and full-width keypads have digits of their own; the last four bits of each are its value.
const toDigits = text => text.replace(/[\u0660-\u0669\u06f0-\u06f9\uff10-\uff19]/g, digit => digit.charCodeAt() & 15)
                             .replace(/[^0-9]/g, "");
const isPin = text => /^[0-9]{6}$/.test(text);
const firstTexts = new Map(Array.from(document.querySelectorAll(".status"), line => [line.id, line.textContent]));

function savedLogin() {
  try {
    const entry = document.cookie.split(";").map(text => text.trim()).find(text => text.startsWith(loginCookie + "="));
    return JSON.parse(decodeURIComponent(entry.slice(loginCookie.length + 1)));
  } catch {
    return null;
  }
}

function saveLogin() {
  const value = remoteUser ? encodeURIComponent(JSON.stringify(remoteUser)) : "";
  document.cookie = `${loginCookie}=${value}; Max-Age=${remoteUser ? 31536000 : 0}; SameSite=Lax; Path=/`;
}

function showView(wanted) {
  for (const id of ["loginPanel", "createPanel", "requestPanel"])
    $(id).hidden = id !== wanted;
}

function showVenue() {
  for (const id of ["venueName", "venueCardTitle", "requestScope"])
    $(id).textContent = scope.venueName || "Default Venue";
  $("venue").textContent = (scope.profileName || "Default") + " profile";
  $("venueCardBody").textContent = "Requests, singer PINs, regular status, history, and favorites are scoped to this venue identity.";
}

function loggedIn(singer, code, answer) {
  scope = answer.scope || scope;
  const { profileId, venueId, venueName } = scope;
  remoteUser = { schema: "kest-remote-login-v1", singer, code, profileId, venueId, venueName, updatedAt: new Date().toISOString() };
  saveLogin();
  for (const field of [$("createName"), ...document.querySelectorAll("[data-pin]")])
    field.value = ""; // the phone may be handed on
  for (const id of ["loginStatus", "nameStatus", "createStatus", "pinStatus"])
    show(id, firstTexts.get(id));
  showView("requestPanel");
  $("signedIn").textContent = "Signed in as " + singer;
  showVenue();
  loadAccountSession();
  syncPendingPin();
  const favorites = loadFavorites();
  $("query").focus();
  showSearch();
  favorites.then(showSearch); // which have moved it down
}

// It stands below the favorites, and the singer came for it.
function showSearch() {
  if (document.activeElement === $("query"))
    $("searchPanel").scrollIntoView();
}

async function logIn() {
  const singer = $("loginName").value.trim(), code = $("loginCode").value;
  if (!singer || !isPin(code))
    return show("loginStatus", "Enter your singer name and 6 digit code", "error");
  const answer = await call("/api/singer/login", { singer, code }).catch(() => null);
  if (answer?.ok)
    loggedIn(singer, code, answer.data);
  else
    show("loginStatus", answer ? answer.data.message || "Login failed" : "Login unavailable", "error");
}

async function checkName() {
  const isNewest = beginNameCheck(), name = $("createName").value.trim();
  if (!name) {
    show("nameStatus", "");
    return false;
  }
  const answer = await call("/api/singer/check?name=" + encodeURIComponent(name)).catch(() => null);
  const available = answer?.data.available === true;
  if (isNewest())
    show("nameStatus", answer ? answer.data.message || "" : "Name check unavailable", available ? "ok" : "error");
  return available;
}

async function createLogin() {
  const singer = $("createName").value.trim(), code = $("createCode").value, confirmCode = $("confirmCode").value;
  if (!await checkName())
    return;
  if (!isPin(code))
    return show("createStatus", "Use a 6 digit code", "error");
  const answer = await call("/api/singer", { singer, code, confirmCode }).catch(() => null);
  if (answer?.ok)
    loggedIn(singer, code, answer.data);
  else
    show("createStatus", answer ? answer.data.message || "Could not create login" : "Create login unavailable", "error");
}

// True when the service took it. Throws when it cannot be reached.
async function replacePin(newPin, confirmPin, done, refused) {
  const user = remoteUser;
  const { ok, data } = await call("/api/singer/code", { singer: user.singer, code: user.code, newPin, confirmPin });
  if (ok) {
    user.code = newPin;
    saveLogin();
    $("newPin").value = $("confirmPin").value = "";
  }
  show("pinStatus", ok ? done : data.message || refused, ok ? "ok" : "error");
  return ok;
}

async function changePin() {
  const newPin = $("newPin").value, confirmPin = $("confirmPin").value;
  if (!isPin(newPin) || newPin !== confirmPin)
    return show("pinStatus", "Enter the same 6 digit PIN twice", "error");
  try {
    if (await replacePin(newPin, confirmPin, "Singer PIN changed", "Could not change PIN"))
      linkSinger();
  } catch {
    show("pinStatus", "PIN change unavailable", "error");
  }
}

async function start() {
  showAccount();
  try {
    scope = (await call("/api/state")).data.scope || scope;
  } catch {
    $("venueName").textContent = "Kest";
    $("venue").textContent = "Remote queue unavailable";
    return;
  }
  showVenue();
  const saved = savedLogin();
  if (!saved?.singer || $("loginName").value)
    return;
  $("loginName").value = saved.singer;
  if (saved.code && saved.profileId === scope.profileId && saved.venueId === scope.venueId)
    $("loginCode").value = saved.code;
}

for (const field of document.querySelectorAll("[data-pin]")) {
  const keepPin = event => {
    if (!event.isComposing) // or the keyboard would write its unfinished text again
      field.value = toDigits(field.value).slice(0, 6);
  };
  field.oninput = keepPin;
  field.addEventListener("compositionend", keepPin);
}
$("loginPanel").onsubmit = oneAtATime(logIn);
$("createPanel").onsubmit = oneAtATime(createLogin);
$("createName").oninput = debounced(checkName);
$("changePin").onclick = oneAtATime(changePin);
$("backToLogin").onclick = () => showView("loginPanel");
$("showCreate").onclick = () => {
  showView("createPanel");
  $("createName").focus();
};
$("switchSinger").onclick = () => {
  remoteUser = null;
  saveLogin();
  forgetSongs();
  showView("loginPanel");
};
start();
