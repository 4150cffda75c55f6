#include "soundboard/SoundboardSets.h"

#include "base/Literals.h"
#include "kest_core.h"
#include "platform/DamagedFiles.h"
#include "platform/FolderContent.h"
#include "soundboard/BuiltInClips.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 largestSetsFile = 1 << 20;

std::optional<SoundboardSet> parseSet(const QJsonObject &json)
{
    SoundboardSet set{json[u"name"].toString().trimmed(), {}};
    if (set.name.isEmpty() || !json[u"clips"].isArray())
        return std::nullopt;
    for (const QJsonValue entry : json[u"clips"].toArray()) {
        SoundboardClip clip{entry[u"name"].toString(), entry[u"path"].toString()};
        if (clip.name.trimmed().isEmpty() || clip.path.isEmpty())
            return std::nullopt;
        if (const QString copy = isBuiltInClip(clip.path) ? cacheSoundboardClipCopy(clip.path) : QString();
            !copy.isEmpty())
            clip.path = copy;
        set.clips.append(clip);
    }
    return set;
}

QStringList soundboardNameFilters()
{
    QStringList filters;
    for (int i = 0; i < kest_media_extension_count(); ++i)
        filters.append(u"*.%1"_s.arg(QString::fromUtf8(kest_soundboard_audio_extension(i))));
    return filters;
}

SoundboardSet defaultSet(const QString &folder, const std::atomic_bool &cancelled)
{
    SoundboardSet set{u"Default"_s, {}};
    for (const SoundboardClip &clip : defaultSoundboardClips()) {
        if (cancelled)
            return set;
        if (const QString copy = cacheSoundboardClipCopy(clip.path); !copy.isEmpty())
            set.clips.append({clip.name, copy});
    }
    QFileInfoList files;
    for (const auto &[file, isFolder] : readFolder(folder, fileNames(soundboardNameFilters()))) {
        if (!isFolder && !file.isSymLink() && file.isReadable())
            files.append(file);
    }
    std::ranges::sort(files, [](const QFileInfo &a, const QFileInfo &b) {
        return a.fileName().compare(b.fileName(), Qt::CaseInsensitive) < 0;
    });
    for (const QFileInfo &file : std::as_const(files)) {
        const QString name = file.completeBaseName().replace(u'-', u' ').replace(u'_', u' ');
        // A blank name would make the whole sets file unreadable once it is saved.
        set.clips.append({name.trimmed().isEmpty() ? file.fileName() : name, file.absoluteFilePath()});
    }
    return set;
}

} // namespace

std::optional<SoundboardSetsDocument> parseSoundboardSets(const QByteArray &bytes)
{
    const QJsonObject json = QJsonDocument::fromJson(bytes).object();
    SoundboardSetsDocument document;
    for (const QJsonValue entry : json[u"sets"].toArray()) {
        const std::optional<SoundboardSet> set = parseSet(entry.toObject());
        if (!set || std::ranges::count(document.sets, set->name, &SoundboardSet::name) > 0)
            return std::nullopt;
        document.sets.append(*set);
    }
    if (document.sets.isEmpty())
        return std::nullopt;
    document.selected = std::clamp(json[u"selected"].toInt(), 0, int(document.sets.size()) - 1);
    return document;
}

QByteArray soundboardSetsJson(const SoundboardSetsDocument &document)
{
    QJsonArray sets;
    for (const SoundboardSet &set : document.sets) {
        QJsonArray clips;
        for (const SoundboardClip &clip : set.clips)
            clips.append(QJsonObject{{u"name"_s, clip.name}, {u"path"_s, originalClipPath(clip.path)}});
        sets.append(QJsonObject{{u"name"_s, set.name}, {u"clips"_s, clips}});
    }
    return QJsonDocument(QJsonObject{{u"sets"_s, sets}, {u"selected"_s, document.selected}}).toJson();
}

QList<SoundboardClip> defaultSoundboardClips()
{
    return {
        {u"Applause"_s, u":/soundboard/applause.mp3"_s},
        {u"Big Cheer"_s, u":/soundboard/cheer-whistle.mp3"_s},
        {u"Crowd Laugh"_s, u":/soundboard/crowd-laugh.mp3"_s},
        {u"Boo"_s, u":/soundboard/boo.mp3"_s},
        {u"Sad Trombone"_s, u":/soundboard/sad-trombone.mp3"_s},
        {u"Rimshot"_s, u":/soundboard/rimshot.mp3"_s},
        {u"Wrong"_s, u":/soundboard/wrong-answer.mp3"_s},
        {u"Buzzer"_s, u":/soundboard/buzzer.mp3"_s},
        {u"Correct"_s, u":/soundboard/correct-answer.mp3"_s},
        {u"Achievement"_s, u":/soundboard/achievement.mp3"_s},
        {u"Coin"_s, u":/soundboard/coin.mp3"_s},
        {u"Level Up"_s, u":/soundboard/level-complete.mp3"_s},
        {u"Pop"_s, u":/soundboard/pop-alert.mp3"_s},
        {u"Bell"_s, u":/soundboard/bell.mp3"_s},
        {u"Clown Horn"_s, u":/soundboard/clown-horn.mp3"_s},
        {u"Whistle"_s, u":/soundboard/cartoon-whistle.mp3"_s},
        {u"Camera"_s, u":/soundboard/camera.mp3"_s},
        {u"Magic"_s, u":/soundboard/magic.mp3"_s},
        {u"Punch"_s, u":/soundboard/punch.mp3"_s},
        {u"Countdown"_s, u":/soundboard/countdown.mp3"_s},
    };
}

SoundboardCatalog scanSoundboardCatalog(const QString &folder, const QString &setsPath,
                                        const std::atomic_bool &cancelled)
{
    QDir().mkpath(folder);
    const FileContent file = readWholeFile(setsPath, largestSetsFile);
    if (const auto saved = parseSoundboardSets(file.bytes))
        return {*saved};
    const bool absent = file.state == FileContent::Missing || (file.state == FileContent::Read && file.bytes.isEmpty());
    if (!absent)
        noteDamagedFile(setsPath);
    return {{{defaultSet(folder, cancelled)}}, !absent};
}

} // namespace kest::qtquick
