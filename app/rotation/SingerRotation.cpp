#include "rotation/SingerRotation.h"

#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "base/SingerNames.h"
#include "desk/SessionIdentity.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedMedia.h"
#include "playback/QueuedPreview.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "rotation/NextPerformance.h"
#include "rotation/RemovedSingers.h"
#include "rotation/RotationRules.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SongQueue.h"
#include "rotation/WaitTimes.h"

#include <QDateTime>

#include <algorithm>

namespace kest::qtquick {

QString SingerRotation::spelledAsNew(const QString &name) const
{
    return normalizedNewSingerName(name, settings.titleCaseSingerNames);
}

std::optional<Singer> SingerRotation::singerMeantBy(const QString &name) const
{
    if (const std::optional<Singer> known = event().singerNamed(name))
        return known;
    return event().singerNamed(spelledAsNew(name)); // in Turkish "ipek" and the DJ's "İpek" have two keys
}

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
    const QString newName = spelledAsNew(name);
    if (newName.isEmpty())
        return false;

    // Who came by phone is spelt as they typed it, and in Turkish "ipek" and "İpek" have two keys.
    const QStringList keys{normalizedSingerKey(newName), normalizedSingerKey(name)};
    for (const Singer &singer : event().singers()) {
        const QString known = singer.name.simplified();
        if (!keys.contains(normalizedSingerKey(known)))
            continue;
        selectSingerById(singer.id);
        m_features.removedSingers->singerIsHere(known);
        say(u"%1 is already in the singer rotation"_s.arg(known));
        refreshPublishedState();
        trace(u"singer.add.result"_s,
              {{u"ok"_s, false}, {u"duplicate"_s, true}, {u"selected"_s, m_selectedSingerIndex}});
        return true;
    }

    const auto result = m_features.timeline->edit(u"Add singer"_s, [&] { return appendSinger(newName); });
    const bool added = result == SessionTimeline::Edit::Done;
    if (added)
        m_features.remoteSingers->registerSinger(newName);
    m_features.timeline->report(result, u"Added singer %1"_s.arg(newName), u"Could not add singer"_s);
    trace(u"singer.add.result"_s, {{u"ok"_s, added}, {u"selected"_s, m_selectedSingerIndex}});
    if (!added)
        m_features.feedback->showToast(m_features.feedback->status());
    else if (picker == SongPicker::AsSet && settings.autoOpenSongPickerAfterSingerAdd)
        Q_EMIT m_notify.songSearchRequested();
    return added;
}

bool SingerRotation::appendSinger(const QString &name)
{
    const int id = kest_core_add_singer(m_features.core.get(), name.toUtf8());
    if (id < 1)
        return false;
    marks.singerEnteredAt[id] = QDateTime::currentMSecsSinceEpoch();
    placeNewSinger(id);
    selectSingerById(id);
    return true;
}

void SingerRotation::placeNewSinger(int singerId)
{
    if (settings.singerRotationInsertMode == u"alwaysLast")
        return;
    kest_core *core = m_features.core.get();
    QList<int> others = event().singerIds();
    others.removeLast();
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
        return kest_core_rename_singer(core, event().singerIdAt(index), newName.toUtf8()) != 0;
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
    moveBefore(event().singerIdAt(index), event().singerIdAt(direction < 0 ? target : target + 1));
}

void SingerRotation::moveSingerBefore(int sourceIndex, int targetIndex)
{
    if (!m_features.recovery->requireEditableSession() || !isRotationIndex(sourceIndex))
        return;
    const int target = std::clamp(targetIndex, 0, event().singerCount());
    if (target == sourceIndex || target == sourceIndex + 1)
        return;
    moveBefore(event().singerIdAt(sourceIndex), event().singerIdAt(target));
}

void SingerRotation::moveBefore(int singerId, int beforeSingerId)
{
    const auto result =
        m_features.timeline->edit(u"Move singer"_s, [&] { return moveInCore(singerId, beforeSingerId); });
    m_features.timeline->report(result, u"Moved singer"_s, u"Could not move singer"_s);
}

bool SingerRotation::moveInCore(int singerId, int beforeSingerId)
{
    const int selected = selectedSingerId();
    const bool moved = kest_core_move_singer_before(m_features.core.get(), singerId, beforeSingerId) != 0;
    selectSingerById(selected);
    return moved;
}

void SingerRotation::updateSingerState(int index, const QString &state)
{
    if (!m_features.recovery->requireEditableSession() || !isRotationIndex(index))
        return;
    const int id = event().singerIdAt(index);
    const QString newState = normalizeSingerState(state);
    if (singerState(id) == newState)
        return tell(u"Singer is already marked %1"_s.arg(newState.toLower()));
    const auto result = m_features.timeline->edit(u"Set singer state"_s, [&] {
        marks.singerStates[id] = newState;
        return true;
    });
    if (result == SessionTimeline::Edit::Done)
        saveSoon();
    const QString name = event().singerAt(index)->name;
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
    m_features.queuedPreview->refreshNextPerformance();
    Q_EMIT m_notify.changed();
}

int SingerRotation::selectedSingerId() const
{
    return event().singerIdAt(m_selectedSingerIndex);
}

void SingerRotation::selectSingerById(int singerId)
{
    const int index = event().singerIndex(singerId);
    if (index >= 0)
        m_selectedSingerIndex = index;
}

QString SingerRotation::singerState(int singerId) const
{
    return marks.singerStates.value(singerId, u"Ready"_s);
}

void SingerRotation::welcomeBack(int singerId)
{
    if (singerId <= 0 || isReady(singerId))
        return;
    marks.singerStates[singerId] = u"Ready"_s;
    saveSoon();
}

void SingerRotation::setMoveSingerToBottomWhenLive(bool value)
{
    change(settings.moveSingerToBottomWhenLive, value, &OperatorSignals::changed,
           value ? u"Completed singers move when playback starts"_s : u"Completed singers move when playback ends"_s);
}

void SingerRotation::setSingerRotationInsertMode(const QString &value)
{
    const QString mode = normalizeSingerRotationInsertMode(value);
    change(settings.singerRotationInsertMode, mode, &OperatorSignals::changed,
           mode == u"fair"         ? u"New singers use fair rotation placement"_s
           : mode == u"alwaysLast" ? u"New singers are added last"_s
                                   : u"New singers are added at 50% rotation"_s);
}

void SingerRotation::setAutoOpenSongPickerAfterSingerAdd(bool value)
{
    change(settings.autoOpenSongPickerAfterSingerAdd, value, &OperatorSignals::changed);
}

void SingerRotation::setTitleCaseSingerNames(bool value)
{
    change(settings.titleCaseSingerNames, value, &OperatorSignals::changed);
}

/// Ids begin at 1 again with every event: what is left behind would meet somebody else.
void SingerRotation::forgetSingersWhoLeft()
{
    const QList<int> ids = event().singerIds();
    m_selectedSingerIndex = std::min(m_selectedSingerIndex, int(ids.size()) - 1);
    marks.singerStates.removeIf([&](QMap<int, QString>::iterator state) { return !ids.contains(state.key()); });
    marks.loginSingers.removeIf([&](QMap<QString, int>::iterator login) { return !ids.contains(*login); });
}

void SingerRotation::rebuildSingerRows()
{
    const int next = m_features.nextPerformance->nextPerformanceCandidate().singerId;
    const int live = m_features.currentSong->hasLoadedPerformance() ? event().loadedSingerId() : 0;
    const QSet<QString> regulars = m_features.remoteSingers->venueRegularKeys();
    m_singers.clear();
    m_singerRowsBase.clear();
    for (const auto &[id, name] : event().singers()) {
        const QString key = normalizedSingerKey(name);
        const int queued = m_features.queue->queueCountForSinger(id);
        m_singers.append(u"%1  (%2 queued)"_s.arg(name, QString::number(queued)));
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
    if (singerId == event().loadedSingerId() && !event().isStopped())
        return event().isPlaying() ? u"LIVE"_s : u"PAUSED"_s;
    if (singerId == nextSingerId)
        return u"NEXT"_s;
    const QString state = singerState(singerId);
    return state == u"Away" ? u"AWAY"_s : state == u"Skipped" ? u"SKIP"_s : QString();
}

bool SingerRotation::isRotationIndex(int index) const
{
    return index >= 0 && index < event().singerCount();
}

} // namespace kest::qtquick
