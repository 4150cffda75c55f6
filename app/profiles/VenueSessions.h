#pragma once
#include "base/EventReader.h"
#include "base/Literals.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// The saved session of a venue: "singers", "queue", "current" and "history" of its last night, and under
/// `removedQueuesKey` what waits for singers who left. A shared venue keeps it in a repository that venues of other
/// profiles use too.
inline const QString removedQueuesKey = u"removedSingerQueues"_s;

/// A song that waits or plays. Its file may be gone when it comes back, so it says where the lyrics are.
QJsonObject sessionSongJson(const Singer &singer, const Song &song);

/// Writes the event as it stands. A venue's history is long and only grows, so what was written of it is used again.
class EventSessionWriter
{
public:
    QJsonObject sessionJson(const EventReader &event);

private:
    QJsonArray historyJson(const QList<HistoryEntry> &history);

    QList<HistoryEntry> m_history;
    QJsonArray m_historyJson;
};

QJsonObject venueSessionDocument(const QJsonObject &venue, const QJsonObject &sharedRepositories);
/// Whether both hold the same singers, songs and performances. Each event has ids of its own, and a drive may have
/// moved.
bool isSameNight(const QJsonObject &a, const QJsonObject &b);
/// Adds singers and performances that the older session lacks; the queue and the song on stage are the newer ones,
/// unless the newer session is empty.
QJsonObject mergeVenueSession(const QJsonObject &older, const QJsonObject &newer);
/// Replaces the session of the venue's own, or merges into the shared one.
void storeVenueSession(QJsonObject &venue, const QJsonObject &session, QJsonObject &sharedRepositories);

/// The venue of that profile; empty when either is unknown.
QJsonObject findVenue(const QJsonArray &profiles, const QString &profileId, const QString &venueId);
/// Puts an edited session back as it is, also a shared one. False, with nothing changed, when there is no such venue.
bool storeProfileVenueSession(QJsonArray &profiles, const QString &profileId, const QString &venueId,
                              const QJsonObject &session, QJsonObject &sharedRepositories);

} // namespace kest::qtquick
