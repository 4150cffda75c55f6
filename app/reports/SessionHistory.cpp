#include "reports/SessionHistory.h"

#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "recovery/SessionDocument.h"
#include "reports/SessionHistoryTimeline.h"
#include "settings/Settings.h"

#include <QFileInfo>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int maximumPrefetches = 64;
const QString liveKey = u"live"_s;
const QString sourceIndexKey = u"sourceIndex"_s;

bool isWorthPrefetching(const QVariantMap &archive)
{
    const int history = archive[u"history"_s].toInt();
    const int rows = archive[u"singers"_s].toInt() + archive[u"queue"_s].toInt() + history;
    return archive[u"valid"_s].toBool() && (rows >= 100 || history >= 20);
}

} // namespace

// --- The lock --------------------------------------------------------------------------------------------------------

void SessionHistory::showAuditAdmin()
{
    apply(showAuditAdminTransition(lockState()));
}

void SessionHistory::hideAuditAdmin()
{
    apply(closeAuditAdminTransition(lockState(), u"Admin hidden and locked"_s));
}

bool SessionHistory::unlockAuditAdmin(const QString &password)
{
    return apply(unlockAuditAdminTransition(lockState(), password));
}

void SessionHistory::forgetUnlock()
{
    if (!m_unlocked)
        return;
    m_unlocked = false;
    Q_EMIT m_notify.auditSelectionChanged();
    Q_EMIT m_notify.networkRequestLogChanged();
}

void SessionHistory::lockAuditAdmin()
{
    apply(closeAuditAdminTransition(lockState(), u"Session History locked"_s));
}

bool SessionHistory::setAuditAdminPassword(const QString &password, const QString &confirmPassword)
{
    return apply(setAuditAdminPasswordTransition(lockState(), password, confirmPassword));
}

bool SessionHistory::clearAuditAdminPassword(const QString &password)
{
    return apply(clearAuditAdminPasswordTransition(lockState(), password));
}

AuditAdminState SessionHistory::lockState() const
{
    return {m_gateVisible, m_panelVisible, m_unlocked, settings.adminPasswordHash};
}

bool SessionHistory::apply(const AuditAdminTransition &transition)
{
    m_gateVisible = transition.state.gateVisible;
    m_panelVisible = transition.state.panelVisible;
    const bool lockTurned = std::exchange(m_unlocked, transition.state.unlocked) != transition.state.unlocked;
    settings.adminPasswordHash = transition.state.passwordHash;
    if (transition.clearSessionData) {
        m_prefetch.cancel();
        m_live = {};
        m_storedRows.clear();
        m_storedFolders.clear();
        clearSessions();
    }
    if (transition.refreshSessions)
        refreshAuditSessions();
    say(transition.message);
    if (transition.notifySelection)
        Q_EMIT m_notify.auditSelectionChanged();
    if (lockTurned)
        Q_EMIT m_notify.networkRequestLogChanged();
    if (transition.persistSettings)
        m_features.settings->saveOrElse([this] { tell(u"Could not save owner password"_s); });
    Q_EMIT m_notify.changed();
    return transition.accepted;
}

// --- The list --------------------------------------------------------------------------------------------------------

void SessionHistory::refreshAuditSessions()
{
    m_live = {};
    if (m_unlocked)
        m_features.recovery->refreshRecoveryArchives();
    rebuildAuditSessionRows();
    say(m_unlocked ? u"Session history refreshed"_s : u"Unlock Session History to review sessions"_s);
    Q_EMIT m_notify.auditSelectionChanged();
    Q_EMIT m_notify.changed();
}

void SessionHistory::setAuditSessionFilters(const QString &searchText, const QString &datePreset, int minimumSingers,
                                            int minimumSongs, const QString &profileFilter)
{
    if (!m_unlocked)
        return;
    m_filters = {searchText, normalizedAuditDatePreset(datePreset), normalizedAuditProfileFilter(profileFilter),
                 std::clamp(minimumSingers, 0, 10000), std::clamp(minimumSongs, 0, 100000)};
    m_filteredDays = auditDatePresetRange(m_filters.datePreset, QDate::currentDate());
    rebuildAuditSessionRows();
    Q_EMIT m_notify.auditSelectionChanged();
    Q_EMIT m_notify.changed();
}

void SessionHistory::clearAuditSessionFilters()
{
    setAuditSessionFilters({}, {});
}

/// Reading a long night takes longer than the next key of a search may.
void SessionHistory::followLiveSession()
{
    const int revision = m_features.publishedStateRevision;
    if (revision == m_live.revision)
        return;
    const QJsonObject live = sessionDocument(m_features);
    const DjProfiles &profiles = *m_features.profiles;
    m_live = {revision, auditSessionSummaryRow(live, profiles.selectedDJProfileId(), profiles.profileName()),
              buildAuditTimelineRows(live, true, QDateTime::currentDateTime())};
}

void SessionHistory::rebuildAuditSessionRows()
{
    if (!m_unlocked) {
        clearSessions();
        return;
    }
    followLiveSession();
    applyAuditSessionFilters(QVariantList{m_live.row} + m_storedRows);
    buildAuditSessionDetail();
}

/// The selection stays with its session, or goes to the first row.
void SessionHistory::applyAuditSessionFilters(const QVariantList &sourceRows)
{
    const QVariantList profiles = m_features.profiles->djProfileRows();
    const QDate today = QDate::currentDate();
    m_sessionRows.clear();
    m_selectedIndex = 0;
    for (const QVariant &value : sourceRows) {
        const QVariantMap row = value.toMap();
        if (!auditSessionRowMatches(row, m_filters, profiles, today))
            continue;
        if (row[sourceIndexKey].toInt() == m_selectedSourceIndex)
            m_selectedIndex = int(m_sessionRows.size());
        m_sessionRows.append(value);
    }
}

void SessionHistory::clearSessions()
{
    m_sessionRows.clear();
    m_selectedIndex = m_selectedSourceIndex = 0;
    clearDetail();
}

// --- The selected session --------------------------------------------------------------------------------------------

void SessionHistory::selectAuditSession(int index)
{
    if (m_unlocked) {
        m_selectedIndex = index;
        followLiveSession();
        buildAuditSessionDetail();
    } else {
        clearDetail();
    }
    Q_EMIT m_notify.auditSelectionChanged();
}

void SessionHistory::buildAuditSessionDetail()
{
    if (m_sessionRows.isEmpty()) {
        clearSessions();
        return;
    }
    m_selectedIndex = std::clamp(m_selectedIndex, 0, int(m_sessionRows.size()) - 1);
    const QVariantMap row = m_sessionRows.at(m_selectedIndex).toMap();
    m_selectedSourceIndex = row[sourceIndexKey].toInt();
    if (m_selectedSourceIndex == 0) {
        m_timelineRows = m_live.timeline;
        m_selectionKey = liveKey;
    } else if (row[u"valid"_s].toBool()) {
        m_timelineRows = loadAuditSessionTimeline(m_selectedSourceIndex - 1);
        m_selectionKey = recoveryArchiveCacheKey(m_selectedSourceIndex - 1);
    } else {
        m_timelineRows = {auditIssueRow(row[u"detail"_s].toString())};
        m_selectionKey = u"issue|%1"_s.arg(m_selectedSourceIndex);
    }
    applyAuditActionFilter();
}

void SessionHistory::applyAuditActionFilter()
{
    const QString search = normalizedAuditSearchText(m_filters.searchText);
    if (search.isEmpty() || m_timelineRows.isEmpty() || m_selectionKey == liveKey) {
        m_matchRows = auditReportMatchIndexes(m_timelineRows, search);
        return;
    }
    const QString key = u"%1|search|%2"_s.arg(m_selectionKey, search);
    if (!m_matchCache.contains(key))
        m_matchCache.insert(key, auditReportMatchIndexes(m_timelineRows, search));
    m_matchRows = m_matchCache.value(key);
}

void SessionHistory::clearDetail()
{
    m_selectionKey.clear();
    m_timelineRows.clear();
    m_matchRows.clear();
}

// --- Stored sessions -------------------------------------------------------------------------------------------------

void SessionHistory::forgetStoredSessions()
{
    m_prefetch.cancel();
    m_timelineCache.clear();
    m_matchCache.clear();
}

void SessionHistory::storedSessionsListed()
{
    if (!m_unlocked)
        return;
    // A newer night may stand first now; the selection stays with its session.
    const QString selectedFolder = m_storedFolders.value(m_selectedSourceIndex - 1);
    m_storedFolders = m_features.recovery->recoveryArchivePaths();
    m_selectedSourceIndex = int(m_storedFolders.indexOf(selectedFolder)) + 1;
    m_storedRows.clear();
    for (const QVariant &archive : m_features.recovery->recoveryArchiveRows())
        m_storedRows.append(auditStoredSessionRow(archive.toMap(), int(m_storedRows.size()) + 1));
    rebuildAuditSessionRows();
    Q_EMIT m_notify.auditSelectionChanged();
    if (m_panelVisible)
        prefetchSessionHistoryTimelines();
}

QString SessionHistory::recoveryArchiveCacheKey(int index) const
{
    const QString folder = m_storedFolders.value(index);
    if (folder.isEmpty())
        return {};
    return u"%1|%2"_s.arg(folder, QFileInfo(folder).lastModified().toString(Qt::ISODateWithMs));
}

QVariantList SessionHistory::loadAuditSessionTimeline(int index)
{
    const QString key = recoveryArchiveCacheKey(index);
    if (key.isEmpty() || m_timelineCache.contains(key))
        return m_timelineCache.value(key);
    const QVariantList rows = readStoredSessionTimeline(m_storedFolders[index]);
    if (!rows.isEmpty())
        m_timelineCache.insert(key, rows);
    return rows;
}

int SessionHistory::prefetchSessionHistoryTimelines()
{
    const QVariantList archives = m_features.recovery->recoveryArchiveRows();
    QList<std::pair<QString, QString>> wanted; // key and folder
    for (int i = 0; i < archives.size() && wanted.size() < maximumPrefetches; ++i) {
        const QString key = isWorthPrefetching(archives[i].toMap()) ? recoveryArchiveCacheKey(i) : QString();
        if (!key.isEmpty() && !m_timelineCache.contains(key))
            wanted.append({key, m_storedFolders[i]});
    }
    if (wanted.isEmpty())
        return 0;
    using Timelines = QHash<QString, QVariantList>;
    inBackground<Timelines>(
        m_prefetch,
        [wanted](const std::atomic_bool &cancelled) {
            Timelines timelines;
            for (const auto &[key, folder] : wanted) {
                if (cancelled)
                    break;
                if (const QVariantList rows = readStoredSessionTimeline(folder); !rows.isEmpty())
                    timelines.insert(key, rows);
            }
            return timelines;
        },
        [this](const Timelines &timelines) { m_timelineCache.insert(timelines); },
        [](const QString &) {}); // each is then read when it is chosen
    return int(wanted.size());
}

} // namespace kest::qtquick
