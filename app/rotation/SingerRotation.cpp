#include "rotation/SingerRotation.h"

#include "base/CoreAccess.h"
#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "base/SingerNames.h"
#include "operator/PublishedState.h"
#include "operator/SessionIdentity.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedMedia.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "rotation/NextPerformance.h"
#include "rotation/RotationRules.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SongQueue.h"
#include "rotation/WaitTimes.h"
#include "settings/Settings.h"

#include <QDateTime>

#include <algorithm>

namespace kest::qtquick {

bool SingerRotation::addSinger(const QString &name, SongPicker picker)
{
    const auto trace = [this](const QString &event, QJsonObject details) {
        details.insert(u"count"_s, m_singerRowsBase.size());
        writeSessionTrace(event, details);
    };
    trace(u"singer.add.request"_s, {});
    if (!m_features.session->requireSessionReady())
        return false;
    if (!m_features.recovery->requireEditableSession()) {
        const QString reason = m_features.feedback->status();
        m_features.feedback->showToast(reason.isEmpty() ? u"Could not add singer"_s : reason);
        return false;
    }
    const QString newName = normalizedNewSingerName(name, settings.titleCaseSingerNames);
    if (newName.isEmpty())
        return false;

    kest_core *core = m_features.core.get();
    const QString key = normalizedSingerKey(newName);
    const int count = kest_core_singer_count(core);
    for (int index = 0; index < count; ++index) {
        const QString known = coreText(kest_core_singer_name(core, index)).simplified();
        if (normalizedSingerKey(known) != key)
            continue;
        m_selectedSingerIndex = index;
        say(u"%1 is already in the singer rotation"_s.arg(known));
        m_features.published->refreshPublishedState();
        trace(u"singer.add.result"_s, {{u"ok"_s, false}, {u"duplicate"_s, true}, {u"selected"_s, index}});
        return true;
    }

    if (!m_features.timeline->beginTimelineTransaction()) {
        say(u"Session Timeline History is unavailable"_s);
        m_features.feedback->showToast(m_features.feedback->status());
        Q_EMIT m_notify.changed();
        return false;
    }
    const bool added = appendSinger(newName);
    m_features.waitTimes->refreshRotationProjection();
    trace(u"singer.add.result"_s, {{u"ok"_s, added}, {u"selected"_s, m_selectedSingerIndex}});
    if (added && picker == SongPicker::AsSet && settings.autoOpenSongPickerAfterSingerAdd)
        Q_EMIT m_notify.songSearchRequested();
    return added;
}

bool SingerRotation::appendSinger(const QString &name)
{
    const int id = kest_core_add_singer(m_features.core.get(), name.toUtf8());
    if (id < 1) {
        m_features.timeline->cancelTimelineTransaction();
        say(u"Could not add singer"_s);
        m_features.feedback->showToast(m_features.feedback->status());
        return false;
    }
    marks.singerEnteredAt[id] = QDateTime::currentMSecsSinceEpoch();
    placeNewSinger(id);
    selectSingerById(id);
    m_features.timeline->commitTimelineTransaction(u"Add singer"_s);
    m_features.remoteSingers->registerSinger(name);
    say(u"Added singer %1"_s.arg(name));
    return true;
}

void SingerRotation::placeNewSinger(int singerId)
{
    if (settings.singerRotationInsertMode == u"alwaysLast")
        return;
    kest_core *core = m_features.core.get();
    QList<int> others;
    for (int index = 0; index < kest_core_singer_count(core) - 1; ++index)
        others.append(kest_core_singer_id(core, index));
    const bool fair = settings.singerRotationInsertMode == u"fair";
    const int target =
        singerRotationInsertIndex(others, fair ? m_features.history->performancesPerSinger() : QHash<int, int>(), fair);
    if (target < others.size())
        kest_core_move_singer_before(core, singerId, others[target]);
}

void SingerRotation::renameSinger(int index, const QString &name)
{
    const QString newName = name.trimmed();
    if (!m_features.recovery->requireEditableSession() || !isRotationIndex(index) || newName.isEmpty())
        return;
    kest_core *core = m_features.core.get();
    const auto result = m_features.timeline->edit(u"Rename singer"_s, [&] {
        return kest_core_rename_singer(core, kest_core_singer_id(core, index), newName.toUtf8()) != 0;
    });
    m_features.timeline->report(result, u"Renamed singer"_s, u"Could not rename singer"_s);
}

void SingerRotation::moveSinger(int index, int direction)
{
    if (!m_features.recovery->requireEditableSession() || !isRotationIndex(index) || direction == 0)
        return;
    const int target = direction < 0 ? index - 1 : index + 1;
    if (!isRotationIndex(target))
        return;
    kest_core *core = m_features.core.get();
    moveBefore(kest_core_singer_id(core, index), kest_core_singer_id(core, direction < 0 ? target : target + 1));
}

void SingerRotation::moveSingerBefore(int sourceIndex, int targetIndex)
{
    if (!m_features.recovery->requireEditableSession() || !isRotationIndex(sourceIndex))
        return;
    kest_core *core = m_features.core.get();
    const int target = std::clamp(targetIndex, 0, kest_core_singer_count(core));
    if (target == sourceIndex || target == sourceIndex + 1)
        return;
    moveBefore(kest_core_singer_id(core, sourceIndex), kest_core_singer_id(core, target));
}

/// Past the last singer there is no id, and 0 is how the core names the end.
void SingerRotation::moveBefore(int singerId, int beforeSingerId)
{
    const int selected = selectedSingerId();
    const auto result = m_features.timeline->edit(u"Move singer"_s, [&] {
        const bool moved = kest_core_move_singer_before(m_features.core.get(), singerId, beforeSingerId) != 0;
        selectSingerById(selected);
        return moved;
    });
    m_features.timeline->report(result, u"Moved singer"_s, u"Could not move singer"_s);
}

void SingerRotation::updateSingerState(int index, const QString &state)
{
    if (!m_features.recovery->requireEditableSession() || !isRotationIndex(index))
        return;
    kest_core *core = m_features.core.get();
    const int id = kest_core_singer_id(core, index);
    const QString newState = normalizeSingerState(state);
    if (singerState(id) == newState) {
        say(u"Singer is already marked %1"_s.arg(newState.toLower()));
        Q_EMIT m_notify.changed();
        return;
    }
    const auto result = m_features.timeline->edit(u"Set singer state"_s, [&] {
        marks.singerStates[id] = newState;
        return true;
    });
    if (result == SessionTimeline::Edit::Done)
        m_features.settings->saveSettings();
    const QString name = coreText(kest_core_singer_name(core, index));
    m_features.timeline->report(result, u"%1 marked %2"_s.arg(name, newState.toLower()), {});
}

void SingerRotation::setSelectedSingerIndex(int value)
{
    const int index = isRotationIndex(value) ? value : -1;
    if (index == m_selectedSingerIndex)
        return;
    writeSessionTrace(u"singer.select"_s, {{u"from"_s, m_selectedSingerIndex}, {u"to"_s, index}});
    m_selectedSingerIndex = index;
    m_features.queue->rebuildSelectedSingerQueueRows();
    m_features.queuedMedia->refreshQueueDurations();
    Q_EMIT m_notify.changed();
}

int SingerRotation::selectedSingerId() const
{
    return kest_core_singer_id(m_features.core.get(), m_selectedSingerIndex);
}

void SingerRotation::selectSingerById(int singerId)
{
    const int index = singerRotationIndex(m_features.core.get(), singerId);
    if (index >= 0)
        m_selectedSingerIndex = index;
}

QString SingerRotation::singerState(int singerId) const
{
    return marks.singerStates.value(singerId, u"Ready"_s);
}

void SingerRotation::setMoveSingerToBottomWhenLive(bool value)
{
    if (settings.moveSingerToBottomWhenLive == value)
        return;
    say(value ? u"Completed singers move when playback starts"_s : u"Completed singers move when playback ends"_s);
    change(settings.moveSingerToBottomWhenLive, value, &OperatorSignals::changed);
}

void SingerRotation::setSingerRotationInsertMode(const QString &value)
{
    const QString mode = normalizeSingerRotationInsertMode(value);
    if (settings.singerRotationInsertMode == mode)
        return;
    say(mode == u"fair"         ? u"New singers use fair rotation placement"_s
        : mode == u"alwaysLast" ? u"New singers are added last"_s
                                : u"New singers are added at 50% rotation"_s);
    change(settings.singerRotationInsertMode, mode, &OperatorSignals::changed);
}

void SingerRotation::setAutoOpenSongPickerAfterSingerAdd(bool value)
{
    change(settings.autoOpenSongPickerAfterSingerAdd, value, &OperatorSignals::changed);
}

void SingerRotation::setTitleCaseSingerNames(bool value)
{
    change(settings.titleCaseSingerNames, value, &OperatorSignals::changed);
}

/// Ids begin at 1 again with every event: a state left behind would meet somebody else.
void SingerRotation::forgetSingersWhoLeft()
{
    kest_core *core = m_features.core.get();
    const int count = kest_core_singer_count(core);
    m_selectedSingerIndex = std::min(m_selectedSingerIndex, count - 1);
    QMap<int, QString> states;
    for (int index = 0; index < count && !marks.singerStates.isEmpty(); ++index) {
        const int id = kest_core_singer_id(core, index);
        if (const auto state = marks.singerStates.constFind(id); state != marks.singerStates.cend())
            states.insert(id, *state);
    }
    marks.singerStates = states;
}

void SingerRotation::rebuildSingerRows()
{
    kest_core *core = m_features.core.get();
    const int count = kest_core_singer_count(core);
    const int next = m_features.nextPerformance->nextPerformanceCandidate().singerId;
    const int live = m_features.currentSong->hasLoadedPerformance() ? kest_core_current_singer_id(core) : 0;
    const QSet<QString> regulars = m_features.remoteSingers->venueRegularKeys();
    m_singers.clear();
    m_singerRowsBase.clear();
    m_singerRowsBase.reserve(count);
    for (int index = 0; index < count; ++index) {
        const int id = kest_core_singer_id(core, index);
        const QString name = coreText(kest_core_singer_name(core, index));
        const QString key = normalizedSingerKey(name);
        const int queued = m_features.queue->queueCountForSinger(id);
        m_singers.append(u"%1  (%2 queued)"_s.arg(name).arg(queued));
        m_singerRowsBase.append(QVariantMap{{u"id"_s, id},
                                            {u"name"_s, name},
                                            {u"singerKey"_s, key},
                                            {u"venueRegular"_s, regulars.contains(key)},
                                            {u"queueCount"_s, queued},
                                            {u"state"_s, singerState(id)},
                                            {u"badge"_s, badge(id, next)},
                                            {u"activeCurrent"_s, id == live}});
    }
    ++m_singerRowsRevision;
}

QString SingerRotation::badge(int singerId, int nextSingerId) const
{
    const QString status = m_features.transport->playbackStatus();
    const bool current = singerId == kest_core_current_singer_id(m_features.core.get());
    if (current && status == u"playing")
        return u"LIVE"_s;
    if (current && status == u"paused")
        return u"PAUSED"_s;
    if (singerId == nextSingerId)
        return u"NEXT"_s;
    const QString state = singerState(singerId);
    return state == u"Away" ? u"AWAY"_s : state == u"Skipped" ? u"SKIP"_s : QString();
}

bool SingerRotation::isRotationIndex(int index) const
{
    return index >= 0 && index < kest_core_singer_count(m_features.core.get());
}

} // namespace kest::qtquick
