// Searching, favourites and requests. A song id means something only together with the library revision of the answer
// that it came in, so every row carries its own.

const beginSearch = latestOnly(), beginFavorites = latestOnly();
const sent = new Map(); // the requests of this page: their ids, and the buttons that sent them

const songIdOf = song => song.id || song.songId || 0;
const nameOf = song => song.artist ? song.artist + " - " + song.title : song.title;

function songRow(tag, song, secondLine, action) {
  const lines = element("span", "lines");
  lines.append(element("span", "", nameOf(song)), element("span", "muted", secondLine));
  const row = element(tag, "row");
  row.append(lines, action);
  return row;
}

// What a request button offers. Its answer line is the one right beside it.
function offer(button, text, enabled = true) {
  button.textContent = text;
  button.disabled = !enabled;
  button.ariaLabel = button.song ? text + ": " + nameOf(button.song) : null;
  button.needsLogin = text === "Log in";
}

function showSent(button, text, canAdd) {
  offer(button, canAdd ? "Requested" : "Log in", !canAdd);
  say(button.answer, text, canAdd ? "ok" : "warning");
}

// After a login: of the requests that waited for it, the DJ can add these.
function showRenewed(ids) {
  for (const [id, button] of sent) {
    if (ids.includes(id)) {
      showSent(button, "Waiting for the DJ", true);
    } else if (button.needsLogin) {
      offer(button, "Request");
      say(button.answer, "");
    }
  }
}

const postRequest = (song, replaces) => call("/api/queue", {
  singer: remoteUser.singer, singerCode: remoteUser.code,
  songId: song.path ? 0 : songIdOf(song), // a path outlasts a change of the library, and the account's ids are of another night
  libraryRevision: song.revision || 0,
  title: song.title || undefined, artist: song.artist || undefined, path: song.path || "", replaces,
});

// The library has changed since the search, and the same song may have another id now.
async function requestAgain(song, refused) {
  const { data } = await call("/api/search?q=" + encodeURIComponent(song.query) + "&limit=40");
  const found = data.results?.find(other => ["title", "artist", "filename", "format"].every(key => other[key] === song[key]));
  return found ? postRequest({ ...found, revision: data.libraryRevision }, refused.data.requestId)
               : { ok: false, data: { message: data.results ? "This song is no longer in the library" : data.message } };
}

async function requestSong(button) {
  const song = button.song;
  if (!remoteUser)
    return showView("loginPanel");
  if (button.needsLogin)
    return logInAgain();
  button.disabled = true;
  say(button.answer, "Sending...");
  try {
    let answer = await postRequest(song);
    if (answer.status === 409 && song.query)
      answer = await requestAgain(song, answer);
    const { ok, data } = answer;
    if (!ok) {
      button.disabled = false;
      return say(button.answer, reason(answer, "Request refused"), "error");
    }
    showSent(button, data.message || "Request sent", data.canAdd !== false);
    sent.set(data.requestId, button);
    rememberRequest(data.requestId);
    recordFavorite(song);
  } catch {
    button.disabled = false;
    say(button.answer, "Request unavailable", "error");
  }
}

function resultRow(song) {
  const button = element("button");
  const answer = Object.assign(element("span", "status"), { role: "status" });
  Object.assign(button, { song, answer, onclick: () => requestSong(button) });
  offer(button, "Request");
  const row = songRow("div", song, song.filename || song.format, button);
  row.append(answer);
  return row;
}

async function search() {
  const isNewest = beginSearch(), text = $("query").value.trim();
  $("results").replaceChildren();
  if (new TextEncoder().encode(text).length < 3) // one Chinese character may be a title
    return show("status", "Type at least three characters");
  show("status", "Searching...");
  const answer = await call("/api/search?q=" + encodeURIComponent(text) + "&limit=40").catch(() => null);
  if (!isNewest())
    return;
  if (!answer?.ok)
    return show("status", answer ? reason(answer, "Search unavailable") : "Search unavailable", "error");
  const results = answer.data.results || [];
  show("status", results.length + " results");
  $("results").replaceChildren(...results.map(song => resultRow({ ...song, query: text, revision: answer.data.libraryRevision })));
}

function selectFavorite(song, row) {
  const button = $("requestSelected");
  for (const other of $("favorites").children)
    other.classList.toggle("selected", other === row);
  for (const [id, sender] of sent)
    if (sender === button)
      sent.delete(id);
  button.song = song;
  offer(button, "Request selected", song?.available === true);
  if (song)
    show("favoriteAnswer", "");
}

function favoriteRow(song) {
  const missing = song.available === false;
  const note = missing ? song.message || "Unavailable" : song.fromAccount || song.source === "account" ? "Kest account favorite" : "Recently sung";
  const row = songRow("button", song, note, element("span", "", missing ? "Missing" : "Select"));
  row.disabled = missing;
  row.onclick = () => selectFavorite(song, row);
  return row;
}

function withoutRepeats(songs) {
  const seen = new Set();
  return songs.filter(song => {
    const key = String(song.songId || song.id || song.path || song.artist + "|" + song.title).toLowerCase();
    return !seen.has(key) && seen.add(key);
  });
}

function drawActivity(calendar) {
  const grid = $("activity"), days = calendar?.days;
  grid.hidden = !Array.isArray(days);
  $("activitySummary").textContent = grid.hidden ? "" : (calendar.total || 0) + " performances in the last year";
  if (grid.hidden)
    return;
  grid.style.gridTemplateColumns = "repeat(" + (calendar.weeks || 53) + ", 8px)";
  grid.replaceChildren(...days.map(day => {
    const cell = element("span", day.inRange === false ? "outside" : "");
    cell.dataset.level = day.level || 0;
    cell.title = day.title || "No performances";
    return cell;
  }));
  grid.scrollLeft = grid.scrollWidth; // a phone has room for the last months only
}

async function loadFavorites() {
  const isNewest = beginFavorites();
  selectFavorite(null);
  $("favorites").replaceChildren();
  $("favoritesCount").textContent = "0";
  $("favoritesPanel").hidden = !remoteUser;
  if (!remoteUser)
    return;
  show("favoritesStatus", "Loading favorites...");
  const [venue, fromAccount] = await Promise.all([
    call("/api/singer/favorites", { singer: remoteUser.singer, code: remoteUser.code }).catch(() => null), accountFavorites(),
  ]);
  if (!isNewest())
    return;
  if (!venue)
    return show("favoritesStatus", "Favorites unavailable", "error");
  const { favorites = [], libraryRevision, performanceCalendar, message = "" } = venue.data;
  drawActivity(performanceCalendar);
  const songs = withoutRepeats([...fromAccount, ...favorites.map(song => ({ ...song, revision: libraryRevision }))]);
  $("favoritesCount").textContent = songs.length;
  show("favoritesStatus", venue.ok ? message : reason(venue, "Favorites unavailable"), venue.ok ? "" : "error");
  if (!venue.ok)
    return;
  if (songs.length === 0)
    show("favoritesStatus", accountToken ? "No synced favorites yet. Search above to request a song."
                                         : "No favorites yet. Connect a Kest account or search above to request a song.");
  $("favorites").replaceChildren(...songs.map(favoriteRow));
}

// The next singer at this phone sees nothing of the last one's, not even an answer that is still on its way.
function forgetSongs() {
  beginSearch();
  $("query").value = "";
  $("results").replaceChildren();
  show("status", "");
  show("favoriteAnswer", "");
  sent.clear();
  drawActivity(null);
  loadFavorites();
}

$("query").oninput = debounced(search);
$("requestSelected").answer = $("favoriteAnswer");
$("requestSelected").onclick = () => requestSong($("requestSelected"));
$("refreshFavorites").onclick = loadFavorites;
