// What every part of the page uses. Texts from outside only ever become text content, never markup.

const $ = id => document.getElementById(id);

let remoteUser = null; // the singer who is logged in, as the cookie keeps it
let scope = { profileId: "default", venueId: "default", profileName: "Default", venueName: "Default Venue" };

function show(id, text, tone = "") {
  $(id).textContent = text;
  $(id).className = "status " + tone;
}

function element(tag, className = "", text = "") {
  return Object.assign(document.createElement(tag), { className, textContent: text });
}

// A GET, or with a body a POST. Throws when there is no answer or it is no JSON.
async function call(url, body, headers = {}) {
  const response = await fetch(url, body === undefined ? { headers } : {
    method: "POST", headers: { "Content-Type": "application/json", ...headers }, body: JSON.stringify(body),
  });
  const data = await response.json().catch(error => {
    if (response.status !== 401)
      throw error;
  });
  return { ok: response.ok, status: response.status, data: data || {} };
}

function debounced(action) {
  let timer;
  return () => {
    clearTimeout(timer);
    timer = setTimeout(action, 250);
  };
}

// Answers can overtake each other. Each call begins a question, and gives the test whether it is still the newest.
function latestOnly() {
  let newest = 0;
  return () => {
    const mine = ++newest;
    return () => mine === newest;
  };
}

// A second tap does nothing while the first is under way.
function oneAtATime(action) {
  let busy = false;
  return async event => {
    event.preventDefault();
    if (busy)
      return;
    busy = true;
    try {
      await action();
    } finally {
      busy = false;
    }
  };
}
