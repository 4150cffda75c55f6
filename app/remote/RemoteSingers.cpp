#include "remote/RemoteSingers.h"

#include "base/OneLine.h"
#include "base/SessionTrace.h"
#include "base/SingerNames.h"
#include "desk/SessionIdentity.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "recovery/EventSnapshot.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteSingerRules.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"

namespace kest::qtquick {

namespace {

const QString sourceDj = u"dj"_s;

QString idOrDefault(const QString &id)
{
    return id.isEmpty() ? u"default"_s : id;
}

} // namespace

// --- The DJ's window -------------------------------------------------------------------------------------------------

void RemoteSingers::showRemoteSingerManagement()
{
    const std::optional<Singer> selected = event().singerAt(m_features.rotation->selectedSingerIndex());
    showManagement(selected ? selected->name : QString(), u"Remote singers visible"_s);
}

void RemoteSingers::showRemoteSingerManagementForSinger(const QString &singerName)
{
    const QString name = sanitizeRemoteText(singerName, singerNameMaximumLength).simplified();
    showManagement(name, u"Remote singer visible: %1"_s.arg(name));
}

void RemoteSingers::showManagement(const QString &focusName, const QString &status)
{
    registerRotationSingersForRemote();
    m_remoteSingerManagementFocusKey = normalizedSingerKey(focusName);
    m_remoteSingerManagementVisible = true;
    tell(status);
}

void RemoteSingers::hideRemoteSingerManagement()
{
    m_remoteSingerManagementVisible = false;
    m_remoteSingerManagementFocusKey.clear();
    tell(u"Remote singers hidden"_s);
}

/// Sorting a venue's thousands takes longer than a frame, so it waits until somebody looks at them.
const RemoteSingers::Rows &RemoteSingers::rows() const
{
    if (m_rows)
        return *m_rows;
    Rows &rows = m_rows.emplace();
    for (const RemoteSingerRow &row : scopeSingerRows(m_records, m_liveKeys)) {
        rows.shown.append(row.shown);
        rows.logins.append({row.key, oneLine(row.name.isEmpty() ? row.key : row.name)});
    }
    return rows;
}

std::optional<RemoteSingers::Login> RemoteSingers::remoteSingerRowAt(int index) const
{
    const Login login = rows().logins.value(index);
    return login.key.isEmpty() ? std::nullopt : std::optional(login);
}

void RemoteSingers::resetRemoteSingerCode(int index, const QString &code, const QString &confirmCode)
{
    const std::optional<Login> login = remoteSingerRowAt(index);
    if (!login)
        return;
    const RemoteSingerCodeCheck pin = checkRemoteSingerCodeConfirmation(code, confirmCode);
    if (!pin.ok)
        return tell(pin.message);
    const bool stored = m_store.updateSinger(remoteSingerScope(), login->key, [&](QJsonObject &record) {
        setRemoteSingerCode(record, pin.code);
        welcome(record);
    });
    const std::optional<Singer> singer = m_features.rotation->singerMeantBy(login->name);
    if (stored && singer) // the PIN is for them, whatever they are called later
        m_features.timeline->giveLogin(login->key, singer->id);
    followStore();
    tell(stored ? u"Singer PIN changed: %1"_s.arg(login->name) : u"Could not change singer PIN"_s);
}

void RemoteSingers::setRemoteSingerVenueRegular(int index, bool regular)
{
    const std::optional<Login> login = remoteSingerRowAt(index);
    if (!login)
        return;
    const bool stored = m_store.updateSingerVenueRegular(remoteSingerScope(), login->key, regular);
    say(stored ? u"%1 is %2 venue regular"_s.arg(login->name, regular ? u"now a"_s : u"not a"_s)
               : u"Could not update venue regular"_s);
    refreshPublishedState();
}

void RemoteSingers::setRemoteSingerTags(int index, const QString &tags)
{
    const std::optional<Login> login = remoteSingerRowAt(index);
    if (!login)
        return;
    const bool stored = m_store.updateSingerTags(remoteSingerScope(), login->key, tags);
    followStore();
    tell(stored ? u"Updated singer tags: %1"_s.arg(login->name) : u"Could not update singer tags"_s);
}

void RemoteSingers::deleteRemoteSinger(int index)
{
    const std::optional<Login> login = remoteSingerRowAt(index);
    if (!login)
        return;
    const bool removed = m_store.removeSinger(remoteSingerScope(), login->key);
    m_features.timeline->giveLogin(login->key, 0); // the next one may be somebody else's
    followStore();
    tell(removed ? u"Remote singer deleted: %1"_s.arg(login->name) : u"Could not delete remote singer"_s);
}

// --- The store -------------------------------------------------------------------------------------------------------

KestRemoteSingerScope RemoteSingers::remoteSingerScope() const
{
    const auto &venue = m_features.venues->settings;
    const bool named = !venue.selectedVenueId.isEmpty() && !venue.activeDJVenueName.isEmpty();
    return {activeProfileIdOrDefault(), m_features.profiles->profileName(), activeVenueIdOrDefault(),
            named ? venue.activeDJVenueName : u"Default Venue"_s};
}

QString RemoteSingers::activeProfileIdOrDefault() const
{
    return idOrDefault(m_features.profiles->selectedDJProfileId());
}

QString RemoteSingers::activeVenueIdOrDefault() const
{
    return idOrDefault(m_features.venues->settings.selectedVenueId);
}

void RemoteSingers::takeSingersFrom(const KestRemoteSingerScope &scope)
{
    const qint64 began = m_features.session->sessionStartedAt().toMSecsSinceEpoch();
    const QJsonObject logins = scopeSingers(m_store.readRemoteSingerDocument(), scope);
    const bool hasLogin = std::ranges::any_of(std::as_const(m_claims), [&](const QList<Claim> &claims) {
        return std::ranges::any_of(
            claims, [&](const Claim &claim) { return claim.madeAt >= began && logins.contains(claim.key); });
    });
    const bool hasNight =
        hasLogin || hasEventContent(m_features.core.get()) || !m_features.remoteRequests->waitingSingerKeys().isEmpty();
    if (hasNight && !m_store.copySingers(scope, remoteSingerScope()))
        writeSessionTrace(u"remote.singers.notStored"_s);
}

void RemoteSingers::registerSinger(const QString &name)
{
    m_store.ensureRemoteSinger(remoteSingerScope(), name, {}, sourceDj, 0);
}

bool RemoteSingers::registerRotationSingersForRemote()
{
    const QList<Singer> rotation = event().singers();
    QList<NewRemoteSinger> wanted;
    for (const Singer &singer : rotation)
        wanted.append({singer.name, {}, sourceDj, singer.id});
    const auto [registered, records] = m_store.ensureRemoteSingers(remoteSingerScope(), wanted);
    takeRecords(records, rotation);
    if (m_rotationRegistered && !registered)
        writeSessionTrace(u"remote.singers.notStored"_s);
    m_rotationRegistered = registered;
    return registered;
}

void RemoteSingers::reloadRecords()
{
    takeRecords(scopeSingers(m_store.readRemoteSingerDocument(), remoteSingerScope()), event().singers());
}

/// After a change of a login, which may let a waiting request in or shut it out.
void RemoteSingers::followStore()
{
    reloadRecords();
    m_features.remoteRequests->refreshRemoteQueueRows();
}

void RemoteSingers::takeRecords(const QJsonObject &records, const QList<Singer> &rotation)
{
    QSet<QString> liveKeys;
    for (const Singer &singer : rotation)
        liveKeys.insert(normalizedSingerKey(singer.name));
    if (std::exchange(m_records, records) == records && liveKeys == m_liveKeys)
        return;
    m_liveKeys = liveKeys;
    m_venueRegularKeys.clear();
    for (auto singer = records.begin(); singer != records.end(); ++singer) {
        if (singer->toObject()[u"venueRegular"].toBool())
            m_venueRegularKeys.insert(singer.key());
    }
    m_rows.reset();
    ++m_rowsRevision;
}

QJsonObject RemoteSingers::record(const QString &name) const
{
    return m_records[normalizedSingerKey(name)].toObject();
}

QJsonObject RemoteSingers::storedRecord(const QString &name) const
{
    return activeScopeSingerEntry(m_store.readRemoteSingerDocument(), name);
}

QJsonObject RemoteSingers::activeScopeSingerEntry(const QJsonObject &document, const QString &name) const
{
    const QString key = normalizedSingerKey(name);
    return key.isEmpty() ? QJsonObject() : scopeSingers(document, remoteSingerScope()).value(key).toObject();
}

bool RemoteSingers::isKnownSingerName(const QJsonObject &document, const QString &name) const
{
    const QString key = normalizedSingerKey(name);
    if (key.isEmpty())
        return false;
    return event().singerNamed(name) || scopeSingers(document, remoteSingerScope()).contains(key);
}

bool RemoteSingers::remoteSingerVenueRegular(const QJsonObject &document, const QString &name) const
{
    return activeScopeSingerEntry(document, name).value(u"venueRegular").toBool();
}

bool RemoteSingers::remoteSingerCodeConfigured(const QJsonObject &document, const QString &name) const
{
    return hasRemoteSingerCode(activeScopeSingerEntry(document, name));
}

bool RemoteSingers::remoteSingerCodeMatches(const QJsonObject &document, const QString &name, const QString &code) const
{
    return matchesRemoteSingerCode(activeScopeSingerEntry(document, name), code);
}

bool RemoteSingers::remoteSingerIsVenueRegular(const QString &name) const
{
    return remoteSingerVenueRegular(m_store.readRemoteSingerDocument(), name);
}

bool RemoteSingers::remoteSingerCodeValid(const QString &name, const QString &code) const
{
    return remoteSingerCodeMatches(m_store.readRemoteSingerDocument(), name, code);
}

} // namespace kest::qtquick
