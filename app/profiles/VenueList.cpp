#include "profiles/VenueList.h"

#include "base/Literals.h"
#include "profiles/ProfileList.h"
#include "profiles/VenueSessions.h"

#include <QRegularExpression>

namespace kest::qtquick {

bool isUsableVenue(const QJsonValue &venue)
{
    return !venue[u"id"].toString().isEmpty() && !venue[u"settings"].toObject().isEmpty();
}

QJsonObject withUsableVenuesFirst(QJsonObject profile)
{
    const QJsonArray stored = profile.value(u"venues").toArray();
    QJsonArray venues;
    qsizetype usable = 0;
    for (const QJsonValue &venue : stored)
        venues.insert(isUsableVenue(venue) ? usable++ : venues.size(), venue);
    if (!venues.isEmpty())
        profile[u"venues"] = venues;
    return profile;
}

QString venueName(const QJsonObject &venue)
{
    return normalizeDisplayName(venue[u"name"].toString(), u"Venue"_s);
}

QVariantList buildDJVenueRows(const QJsonObject &profile, const QJsonObject &sharedRepositories,
                              const QString &selectedVenueId)
{
    QVariantList rows;
    const QJsonArray venues = profile[u"venues"].toArray();
    for (const QJsonValue &entry : venues) {
        if (!isUsableVenue(entry))
            continue;
        const QJsonObject venue = entry.toObject(), session = venueSessionDocument(venue, sharedRepositories);
        const QString id = venue[u"id"].toString();
        rows.append(QVariantMap{{u"id"_s, id},
                                {u"name"_s, venueName(venue)},
                                {u"isSelected"_s, id == selectedVenueId},
                                {u"isDefault"_s, id == profile[u"defaultVenueId"].toString()},
                                {u"shared"_s, !venue[u"sharedRepositoryId"].toString().isEmpty()},
                                {u"singerCount"_s, int(session[u"singers"].toArray().size())},
                                {u"historyCount"_s, int(session[u"history"].toArray().size())}});
    }
    return rows;
}

QString sharedVenueRepositoryKey(const QString &venueName)
{
    static const QRegularExpression gaps(u"[^a-z0-9._]+"_s);
    const QStringList words = normalizeDisplayName(venueName, u"Venue"_s).toLower().split(gaps, Qt::SkipEmptyParts);
    return words.isEmpty() ? u"venue"_s : words.join(u'-').left(80);
}

void applyVenueSharing(QJsonObject &venue, bool shared, const QJsonObject &session, QJsonObject &sharedRepositories)
{
    if (shared)
        venue[u"sharedRepositoryId"] = sharedVenueRepositoryKey(venueName(venue));
    else
        venue.remove(u"sharedRepositoryId");
    storeVenueSession(venue, session, sharedRepositories);
}

} // namespace kest::qtquick
