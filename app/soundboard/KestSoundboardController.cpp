#include "soundboard/KestSoundboardController.h"

#include "base/Literals.h"
#include "platform/AudioOutputWatch.h"
#include "playback/MediaFile.h"
#include "soundboard/BuiltInClips.h"

#include <QFileInfo>

namespace kest::qtquick {

namespace {

template <typename Named>
QStringList namesOf(const QList<Named> &list)
{
    QStringList names;
    names.reserve(list.size());
    for (const Named &one : list)
        names.append(one.name);
    return names;
}

bool isReadableMp3(const QFileInfo &file)
{
    return file.suffix().compare(u"mp3", Qt::CaseInsensitive) == 0 && file.isFile() && file.isReadable();
}

QString noOutputText()
{
    return u"No audio output device is available"_s;
}

} // namespace

void KestSoundboardController::tell(const QString &status)
{
    Q_EMIT statusChanged(status);
    Q_EMIT changed();
}

void KestSoundboardController::showDialog()
{
    Q_EMIT refreshRequested();
    m_dialogVisible = true;
    tell(u"Soundboard visible"_s);
}

void KestSoundboardController::hideDialog()
{
    m_dialogVisible = false;
    tell(u"Soundboard hidden"_s);
}

// --- Sets ------------------------------------------------------------------------------------------------------------

void KestSoundboardController::applyLoadedClips(const SoundboardCatalog &catalog)
{
    m_sets = catalog.document.sets;
    m_setIndex = catalog.document.selected;
    m_clips = m_sets.at(m_setIndex).clips;
    if (catalog.setsFileNotUnderstood)
        Q_EMIT statusChanged(u"Saved soundboard sets could not be read. Default sounds loaded."_s);
    Q_EMIT changed();
}

QStringList KestSoundboardController::sets() const
{
    return namesOf(m_sets);
}

QString KestSoundboardController::selectSet(int index)
{
    if (m_dirty || index < 0 || index >= m_sets.size())
        return {};
    showSet(index);
    return m_sets.at(index).name;
}

void KestSoundboardController::createSet()
{
    if (initialized() && !m_dirty)
        showSet(-1);
}

void KestSoundboardController::discardChanges()
{
    if (initialized())
        showSet(std::max(m_setIndex, 0));
}

void KestSoundboardController::showSet(int index)
{
    m_setIndex = index;
    m_clips = m_sets.value(index).clips;
    m_dirty = index < 0;
    stop();
}

std::optional<SoundboardSetsDocument> KestSoundboardController::saveSet(const QString &name)
{
    if (!initialized())
        return std::nullopt;
    const SoundboardSet set{name.trimmed(), m_clips};
    const qsizetype namesake = sets().indexOf(set.name);
    if (set.name.isEmpty() || (namesake >= 0 && namesake != m_setIndex)) {
        tell(u"Enter a unique, non-empty set name."_s);
        return std::nullopt;
    }
    if (m_setIndex < 0) {
        m_setIndex = int(m_sets.size());
        m_sets.append(set);
    } else {
        m_sets[m_setIndex] = set;
    }
    m_dirty = false;
    tell(u"Soundboard set saved: %1"_s.arg(set.name));
    return SoundboardSetsDocument{m_sets, m_setIndex};
}

void KestSoundboardController::reportSaveFailure(const QString &error)
{
    m_dirty = true;
    tell(u"Could not save soundboard set: %1"_s.arg(error));
}

// --- Buttons ---------------------------------------------------------------------------------------------------------

QStringList KestSoundboardController::clips() const
{
    return namesOf(m_clips);
}

void KestSoundboardController::editClip(int index, const QString &name, const QString &fileUrl)
{
    const bool isNew = index == -1;
    if (!initialized() || !(isNew || isButton(index)))
        return;
    const QUrl url(fileUrl);
    SoundboardClip clip{name.trimmed(), url.isLocalFile() ? url.toLocalFile() : fileUrl};
    if (isNew || clip.path != clipPath(index)) {
        const QFileInfo file(clip.path);
        if (!isReadableMp3(file))
            return tell(u"Choose a readable MP3 file."_s);
        clip.path = file.absoluteFilePath();
        if (isNew && clip.name.isEmpty())
            clip.name = file.completeBaseName().trimmed();
    }
    if (clip.name.isEmpty())
        return tell(u"Enter a button name."_s);
    if (isNew) {
        m_clips.append(clip);
    } else {
        if (clip == m_clips.at(index))
            return;
        if (isActivePath(clipPath(index)))
            stop();
        m_clips[index] = clip;
    }
    edited();
}

void KestSoundboardController::moveClip(int from, int to)
{
    if (!isButton(from) || !isButton(to) || from == to)
        return;
    m_clips.move(from, to);
    edited();
}

void KestSoundboardController::deleteClip(int index)
{
    if (!isButton(index))
        return;
    if (isActivePath(clipPath(index)))
        stop();
    m_clips.removeAt(index);
    edited();
}

void KestSoundboardController::edited()
{
    m_dirty = true;
    Q_EMIT changed();
}

// --- Playing ---------------------------------------------------------------------------------------------------------

QUrl KestSoundboardController::mediaUrl() const
{
    return QUrl::fromLocalFile(m_media.path());
}

std::optional<QString> KestSoundboardController::beginPlayback(int index)
{
    if (!isButton(index))
        return std::nullopt;
    const SoundboardClip clip = m_clips.at(index);
    if (isBuiltInClip(clip.path)) {
        tell(u"Soundboard audio is unavailable: %1"_s.arg(clip.name));
        return std::nullopt;
    }
    if (m_media.holds(clip.path)) {
        stop();
        return std::nullopt;
    }
    m_activeClip = clip.name;
    m_activePath = clip.path;
    m_media.release();
    tell(u"Loading soundboard clip: %1"_s.arg(clip.name));
    return clip.path;
}

void KestSoundboardController::finishClipLoad(const QString &path, const MediaRead &file)
{
    if (!file.ok())
        return reportError(u"Could not load soundboard audio without disk streaming: %1"_s.arg(file.reason));
    m_media.hold(path, file.bytes);
    tell(u"Playing soundboard clip: %1"_s.arg(m_activeClip));
}

bool KestSoundboardController::routeToOutput(QAudioOutput *output, const QString &deviceId)
{
    if (!AudioOutputWatch::catchUp()) {
        reportError(u"The sound system does not answer"_s);
        return false;
    }
    QAudioDevice device;
    if (deviceId.isEmpty())
        device = AudioOutputWatch::defaultOutput();
    for (const QAudioDevice &present : AudioOutputWatch::outputs()) {
        if (QString::fromUtf8(present.id()) == deviceId)
            device = present;
    }
    if (device.isNull())
        reportError(deviceId.isEmpty() ? noOutputText() : u"Selected audio output device is unavailable"_s);
    else
        output->setDevice(device);
    return !device.isNull();
}

void KestSoundboardController::endSilencedClip()
{
    if (!m_activeClip.isEmpty())
        reportError(noOutputText());
}

void KestSoundboardController::stop()
{
    endClip(u"Soundboard stopped"_s);
}

void KestSoundboardController::finishClip()
{
    if (!m_load.isRunning()) // else it was the clip before that ended
        endClip(u"Soundboard ready"_s);
}

void KestSoundboardController::reportError(const QString &message)
{
    Q_EMIT soundboardError();
    if (!message.trimmed().isEmpty())
        return endClip(u"Soundboard error: %1"_s.arg(message.trimmed()));
    endClip(u"Could not play soundboard audio%1"_s.arg(m_activeClip.isEmpty() ? QString() : u": "_s + m_activeClip));
}

void KestSoundboardController::endClip(const QString &status)
{
    m_load.cancel();
    m_activeClip.clear();
    m_activePath.clear();
    m_media.release();
    tell(status);
}

} // namespace kest::qtquick
