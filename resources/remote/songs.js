// Searching, favourites and requests. A song id means something only together with the library revision of the answer
// that it came in, so every row carries its own.

let selectedFavorite = null;
const beginSearch = latestOnly(), beginFavorites = latestOnly();

const songIdOf = song => song.id || song.songId || 0;

function songRow(tag, song, secondLine, action) {
  const lines = element("span", "lines");
  lines.append(element("span", "", song.artist ? song.artist + " - " + song.title : song.title), element("span", "muted", secondLine));
  const row = element(tag, "row");
  row.append(lines, action);
  return row;
}

async function requestSong(song, button) {
  if (!remoteUser)
    return showView("loginPanel");
  button.disabled = true;
  let taken = false;
  try {
    const { ok, data } = await call("/api/queue", {
      singer: remoteUser.singer, singerCode: remoteUser.code,
      songId: song.fromAccount ? 0 : songIdOf(song), // the account's id is that of another night
      libraryRevision: song.revision || 0,
      title: song.title || undefined, artist: song.artist || undefined, path: song.path || "",
    });
    taken = ok && data.canAdd !== false;
    const text = ok && !taken ? "The DJ cannot add this song. Tap Switch Singer and log in again." : data.message;
    show("status", text || "Request sent", taken ? "ok" : "error");
    if (text)
      show("favoritesStatus", text, taken ? "ok" : "error");
  } catch {
    show("status", "Request unavailable", "error");
  }
  if (taken)
    recordFavorite(song);
  if (button === $("requestSelected") && song !== selectedFavorite)
    return; // it stands for another song by now
  button.disabled = taken;
  if (taken)
    button.textContent = "Requested";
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
    return show("status", answer?.data.message || "Search unavailable", "error");
  const results = answer.data.results || [];
  show("status", results.length + " results");
  $("results").replaceChildren(...results.map(song => {
    const button = element("button", "", "Request");
    button.onclick = () => requestSong({ ...song, revision: answer.data.libraryRevision }, button);
    return songRow("div", song, song.filename || song.format, button);
  }));
}

function selectFavorite(song, row) {
  selectedFavorite = song;
  for (const other of $("favorites").children)
    other.classList.toggle("selected", other === row);
  $("requestSelected").textContent = "Request selected";
  $("requestSelected").disabled = song?.available !== true;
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
    cell.title = cell.ariaLabel = day.title || "No performances";
    cell.role = "img";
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
  show("favoritesStatus", message, venue.ok ? "" : "error");
  if (!venue.ok)
    return;
  if (songs.length === 0)
    show("favoritesStatus", accountToken ? "No synced favorites yet. Search below to request a song."
                                         : "No favorites yet. Connect a Kest account or search below to request a song.");
  $("favorites").replaceChildren(...songs.map(favoriteRow));
}

// The next singer at this phone sees nothing of the last one's, not even an answer that is still on its way.
function forgetSongs() {
  beginSearch();
  $("query").value = "";
  $("results").replaceChildren();
  show("status", "");
  drawActivity(null);
  loadFavorites();
}

$("query").oninput = debounced(search);
$("requestSelected").onclick = () => requestSong(selectedFavorite, $("requestSelected"));
$("refreshFavorites").onclick = loadFavorites;
