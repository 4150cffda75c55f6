#include "soundboard/Soundboard.h"

#include "base/SessionTrace.h"
#include "platform/AudioOutputWatch.h"
#include "platform/DataLocations.h"
#include "playback/MediaFile.h"
#include "soundboard/SoundboardSetsWriter.h"

#include <QDesktopServices>
#include <QDir>

namespace kest::qtquick {

void Soundboard::start()
{
    using Board = KestSoundboardController;
    m_folder = soundboardClipFolder();
    QObject::connect(m_board, &Board::changed, &m_notify, &OperatorSignals::changed);
    QObject::connect(m_board, &Board::statusChanged, &m_notify, [this](const QString &status) { say(status); });
    QObject::connect(m_board, &Board::soundboardError, &m_notify, [] { writeSessionTrace(u"soundboard.error"_s); });
    QObject::connect(m_board, &Board::refreshRequested, &m_notify, [this] { refreshSoundboardClips(); });
    QObject::connect(new AudioOutputWatch(&m_notify), &AudioOutputWatch::silenced, m_board, &Board::endSilencedClip);
    refreshSoundboardClips();
}

void Soundboard::shutdown()
{
    m_board->stop();
    if (const QString why = m_writer ? m_writer->flush() : QString(); !why.isEmpty())
        writeSessionTrace(u"soundboard.error"_s, {{u"reason"_s, why}});
}

void Soundboard::refreshSoundboardClips()
{
    if (m_board->initialized() || m_scan.isRunning())
        return;
    const QString path = soundboardSetsPath();
    inBackground<SoundboardCatalog>(
        m_scan,
        [folder = m_folder, path](const std::atomic_bool &cancel) {
            return scanSoundboardCatalog(folder, path, cancel);
        },
        [this, path](const SoundboardCatalog &catalog) {
            m_writer = std::make_shared<SoundboardSetsWriter>(path, catalog.setsFileNotUnderstood);
            m_board->applyLoadedClips(catalog);
            refreshDiagnostics();
        },
        [this](const QString &why) { tell(why); });
}

bool Soundboard::saveSoundboardSet(const QString &name)
{
    const std::optional<SoundboardSetsDocument> document = m_board->saveSet(name);
    if (!document)
        return false;
    m_writer->offer(*document);
    const auto report = [this](const QString &why) {
        if (!why.isEmpty())
            m_board->reportSaveFailure(why);
    };
    inBackground<QString>([writer = m_writer] { return writer->flush(); }, report, report);
    return true;
}

void Soundboard::selectSoundboardSet(int index)
{
    if (const QString name = m_board->selectSet(index); !name.isEmpty())
        saveSoundboardSet(name);
}

void Soundboard::playSoundboardClip(int index)
{
    const std::optional<QString> path = m_board->beginPlayback(index);
    if (!path)
        return;
    const auto finish = [this, path](const MediaRead &file) { m_board->finishClipLoad(*path, file); };
    inBackground<MediaRead>(
        m_board->pendingLoad(), mediaReader(*path, drivePatience), finish,
        [finish](const QString &) { finish(MediaRead::abandoned()); }, Lane::Playback);
}

void Soundboard::openSoundboardFolder()
{
    QDir().mkpath(m_folder);
    refreshSoundboardClips();
    openFolder(m_folder, u"Opened Kest Soundboard folder"_s);
}

void Soundboard::browseSoundboardCatalog()
{
    QDesktopServices::openUrl(QUrl(u"https://commons.wikimedia.org/wiki/Category:Sound_effects"_s));
    tell(u"Opened free sound catalog"_s);
}

} // namespace kest::qtquick
