#pragma once
#include "remote/RemoteRequestLists.h"

#include "base/Features.h"

#include <QByteArray>
#include <QString>
#include <QStringList>
#include <QVariant>

#include <optional>

namespace kest::qtquick {

class OperatorSignals;

/// The small, known event that every self-test starts from. KEST_MEDIA_SMOKE_* variables put the user's own media and
/// any number of singers in its place.

struct MediaSmokeTrack
{
    QString path;
    QByteArray title;
    QByteArray artist;
    QByteArray format;
    bool fromEnvironment = false;
};
/// The readable file that the variable names, else the given track.
MediaSmokeTrack mediaSmokeTrack(const char *variable, const MediaSmokeTrack &otherwise);

struct MediaSmokeFixture
{
    MediaSmokeTrack primary;
    MediaSmokeTrack secondary;        ///< Only ever from the environment.
    std::optional<int> rotationCount; ///< How many songs are queued when the singers take turns with them.
    QStringList singerNames;
};
MediaSmokeFixture mediaSmokeFixture(const QString &defaultPrimaryPath);

QStringList mediaSmokeFillerTracks(const QStringList &defaultTracks, const QStringList &nameFilters);
QList<RemoteRequestRow> mediaSmokeRemoteRequests(int songId, const QString &createdAt);
/// Distinct names in a fixed order; the event's own three singers are the first three.
const QStringList &mediaSmokeDemoSingerNames();

/// Replaces the running event. Does nothing outside of an isolated run: it would wipe somebody's night.
void prepareUiSmokeFixture(Features &features);

} // namespace kest::qtquick
