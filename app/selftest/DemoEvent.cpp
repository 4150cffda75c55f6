#include "selftest/DemoEvent.h"

#include "base/Feedback.h"
#include "base/Literals.h"
#include "music/MusicDecks.h"
#include "music/MusicFiles.h"
#include "music/MusicPlaylists.h"
#include "platform/DataLocations.h"
#include "playback/CurrentSong.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "reports/Statistics.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "soundboard/BuiltInClips.h"
#include "soundboard/Soundboard.h"

#include <QDateTime>
#include <QDirIterator>
#include <QFileInfo>
#include <QLocale>

#include <algorithm>

namespace kest::qtquick {

namespace {

/// A number between one and the most there may be; none when the variable holds no number.
std::optional<int> countFromEnvironment(const char *variable, int most)
{
    bool isNumber = false;
    const int value = qEnvironmentVariableIntValue(variable, &isNumber);
    return isNumber ? std::optional(std::clamp(value, 1, most)) : std::nullopt;
}

QString textFromEnvironment(const char *variable)
{
    return QString::fromLocal8Bit(qgetenv(variable)).trimmed();
}

QString builtInClip(const char *name)
{
    const QString clip = u":/soundboard/"_s + QLatin1StringView(name);
    const QString copy = cacheSoundboardClipCopy(clip);
    return copy.isEmpty() ? clip : copy;
}

int addSong(kest_core *core, const MediaSmokeTrack &track)
{
    return track.path.isEmpty()
               ? 0
               : kest_core_add_song(core, track.path.toUtf8(), track.title, track.artist, track.format);
}

QList<int> addSingers(Features &features, const QStringList &names)
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    QList<int> ids;
    for (const QString &name : names) {
        const int id = kest_core_add_singer(features.core.get(), name.toUtf8());
        if (id <= 0)
            continue;
        features.rotation->marks.singerEnteredAt.insert(id, now);
        ids.append(id);
    }
    return ids;
}

void clearEvent(Features &features)
{
    kest_core_reset_event(features.core.get());
    features.statistics->clearEvent();
    features.timeline->resetTimelineHistory();
    features.rotation->marks = {};
    features.currentSong->performanceUnloaded();
    features.music->stopFillerDecks();
    features.soundboardClips->stopSoundboard();
}

/// Each singer in turn gets the one or two songs, until enough are queued.
void queueInTurns(Features &features, const QList<int> &songs, const QList<int> &singers, int count)
{
    if (singers.isEmpty())
        return;
    for (int i = 0; i < count; ++i)
        kest_core_enqueue(features.core.get(), songs[i % songs.size()], singers[i / songs.size() % singers.size()]);
}

void queueDemoNight(Features &features, int northernLights, const QString &bell, const QString &cheer)
{
    kest_core *core = features.core.get();
    const int openRoad = addSong(core, {bell, "Open Road", "Prairie Signal", "mp3"});
    const int lastCall = addSong(core, {cheer, "Last Call", "After Hours", "mp3"});
    const QList<int> singers = addSingers(features, mediaSmokeDemoSingerNames().first(3));
    if (singers.size() < 3)
        return;
    const std::pair<int, int> entries[] = {
        {northernLights, singers[0]}, {openRoad, singers[0]}, {lastCall, singers[1]}, {northernLights, singers[2]}};
    for (const auto &[song, singer] : entries) {
        if (song > 0)
            kest_core_enqueue(core, song, singer);
    }
    features.rotation->marks.singerStates.insert(singers[2], u"Away"_s);
}

/// Written past the setters: a self-test must not change what is stored for the next night.
void prepareMusic(Features &features, const QStringList &clips)
{
    auto &playlists = features.playlists->settings;
    playlists.deckAConsumedTracks.clear();
    playlists.deckBConsumedTracks.clear();
    playlists.fillerTracks = mediaSmokeFillerTracks(clips, fillerAudioNameFilters());
    playlists.fillerPlaylistName = u"Default"_s;
    features.music->settings.fillerDeckAIndex = 0;
    features.music->settings.fillerMode = u"between"_s;
    features.playlists->followSettings();
}

} // namespace

MediaSmokeTrack mediaSmokeTrack(const char *variable, const MediaSmokeTrack &otherwise)
{
    const QFileInfo file(textFromEnvironment(variable));
    if (!file.isFile() || !file.isReadable())
        return otherwise;
    return {file.absoluteFilePath(), file.completeBaseName().toUtf8(), "Smoke Fixture",
            file.suffix().toLower().toUtf8(), true};
}

MediaSmokeFixture mediaSmokeFixture(const QString &defaultPrimaryPath)
{
    MediaSmokeFixture fixture;
    fixture.primary =
        mediaSmokeTrack("KEST_MEDIA_SMOKE_AUDIO", {defaultPrimaryPath, "Northern Lights", "The Lantern Parade", "mp3"});
    fixture.secondary = mediaSmokeTrack("KEST_MEDIA_SMOKE_SECONDARY_AUDIO", {});
    fixture.rotationCount = countFromEnvironment("KEST_MEDIA_SMOKE_ROTATION_COUNT", 1000);

    const auto singers = countFromEnvironment("KEST_MEDIA_SMOKE_SINGER_COUNT", 100);
    const QString chosenName = textFromEnvironment("KEST_MEDIA_SMOKE_SINGER");
    if (!singers && !chosenName.isEmpty()) {
        fixture.singerNames = {chosenName};
        return fixture;
    }
    fixture.singerNames = mediaSmokeDemoSingerNames().first(std::min<qsizetype>(singers.value_or(1), 55));
    while (fixture.singerNames.size() < singers.value_or(1))
        fixture.singerNames.append(u"Hollywood Singer %1"_s.arg(fixture.singerNames.size() + 1));
    return fixture;
}

QStringList mediaSmokeFillerTracks(const QStringList &defaultTracks, const QStringList &nameFilters)
{
    const QString folder = textFromEnvironment("KEST_MEDIA_SMOKE_FILLER_FOLDER");
    if (folder.isEmpty())
        return defaultTracks;
    const int limit = countFromEnvironment("KEST_MEDIA_SMOKE_FILLER_COUNT", 200).value_or(20);
    QStringList tracks;
    QDirIterator files(folder, nameFilters, QDir::Files | QDir::Readable | QDir::NoSymLinks,
                       QDirIterator::Subdirectories);
    while (files.hasNext() && tracks.size() < limit)
        tracks.append(files.nextFileInfo().absoluteFilePath());
    return tracks.isEmpty() ? defaultTracks : tracks;
}

QList<RemoteRequestRow> mediaSmokeRemoteRequests(int songId, const QString &createdAt)
{
    RemoteRequestRow request;
    request.id = u"smoke-request"_s;
    request.singer = mediaSmokeDemoSingerNames().first();
    request.requestedBy = u"127.0.0.1"_s;
    request.title = u"Demo Request"_s;
    request.artist = u"The House Band"_s;
    request.songId = songId;
    request.duration = u"Unknown"_s;
    request.canAdd = true;
    request.message = u"Waiting for operator"_s;
    request.createdAt = createdAt;
    return {request};
}

const QStringList &mediaSmokeDemoSingerNames()
{
    static const QStringList names = u"Maya Brooks|Theo Lindqvist|Rosa Delgado|Owen Hart|Priya "
                                     "Nair|Jonas Weber|Camille Roy|Darnell Price|Ingrid Solberg|"
                                     "Mateo Vargas|Hazel Quinn|Kofi Mensah|Lena Fischer|Arthur "
                                     "Bell|Noor Haddad|Felix Moreau|Tessa Lang|Marcus Webb|"
                                     "Yuki Tanaka|Bridget Shaw|Omar Farouk|Greta Holm|Isaac "
                                     "Reed|Valeria Rossi|Caleb Stone|Anika Bose|Pierre Lemaire|"
                                     "Joanna Pike|Samuel Okoro|Elsie Turner|Dmitri Volkov|Nadia "
                                     "Karim|Hugo Santos|Florence Day|Ravi Kapoor|Stella Marsh|"
                                     "Benji Clarke|Marta Kowalska|Leon Fraser|Amara Cole|Tobias "
                                     "Krug|Judith Vance|Emil Nyberg|Carmen Ortiz|Wesley Grant|"
                                     "Sofia Lund|Desmond Fox|Alice Tremblay|Ibrahim Saleh|Penny "
                                     "Rowe|Victor Dunn|Linnea Berg|Rocco Bianchi|Faye Hudson|"
                                     "Gideon Marks"_s.split(u'|');
    return names;
}

void prepareUiSmokeFixture(Features &features)
{
    if (isolatedDataRoot().isEmpty() || !features.core || !features.recovery->flushRecoveryWriter(false))
        return;
    clearEvent(features);
    const QStringList clips{builtInClip("applause.mp3"), builtInClip("bell.mp3"), builtInClip("cheer-whistle.mp3")};
    const MediaSmokeFixture fixture = mediaSmokeFixture(clips[0]);
    const int primary = addSong(features.core.get(), fixture.primary);
    const int secondary = addSong(features.core.get(), fixture.secondary);
    if (fixture.rotationCount && fixture.primary.fromEnvironment) {
        const QList<int> singers = addSingers(features, fixture.singerNames);
        if (primary > 0)
            queueInTurns(features, secondary > 0 ? QList{primary, secondary} : QList{primary}, singers,
                         *fixture.rotationCount);
    } else {
        queueDemoNight(features, primary, clips[1], clips[2]);
    }
    features.rotation->selectSinger(0);
    prepareMusic(features, clips);
    features.profiles->settings.profileName = u"Venue Profile"_s;
    features.remote->settings.remoteQueueEnabled = false;
    const QString now = QLocale().toString(QDateTime::currentDateTime(), QLocale::ShortFormat);
    features.remoteRequests->setLists(
        {mediaSmokeRemoteRequests(primary, now), features.remoteRequests->remoteQueueRequests()});

    const QString ready = u"Qt Quick UI smoke fixture ready"_s;
    features.feedback->say(ready);
    features.refreshPublishedState();
    features.feedback->say(ready); // a refresh may have had something to say itself
}

} // namespace kest::qtquick
