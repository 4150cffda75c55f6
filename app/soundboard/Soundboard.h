#pragma once
#include "base/Feature.h"
#include "soundboard/KestSoundboardController.h"

namespace kest::qtquick {

class SoundboardSetsWriter;

/// Short clips at the press of a button, in saved sets. The controller holds them; this reads and writes their files.
class Soundboard : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    KestSoundboardController *controller() const { return m_board; }
    QStringList soundboardClips() const { return m_board->clips(); }
    QStringList soundboardSets() const { return m_board->sets(); }
    int soundboardSetIndex() const { return m_board->setIndex(); }
    bool soundboardDirty() const { return m_board->dirty(); }
    QString activeSoundboardClip() const { return m_board->activeClip(); }
    QUrl soundboardMediaUrl() const { return m_board->mediaUrl(); }
    QIODevice *soundboardMediaDevice() const { return m_board->mediaDevice(); }
    QString soundboardFolder() const { return m_folder; }
    bool soundboardDialogVisible() const { return m_board->dialogVisible(); }

    /// Reads the sets, unless that has been done.
    void refreshSoundboardClips();
    /// True when the name was taken. The file follows; a failure there makes the set unsaved again.
    bool saveSoundboardSet(const QString &name);
    /// Also for the next night.
    void selectSoundboardSet(int index);
    void createSoundboardSet() { m_board->createSet(); }
    void discardSoundboardChanges() { m_board->discardChanges(); }

    QString soundboardClipPath(int index) const { return m_board->clipPath(index); }
    void editSoundboardClip(int index, const QString &name, const QString &url) { m_board->editClip(index, name, url); }
    void deleteSoundboardClip(int index) { m_board->deleteClip(index); }
    void moveSoundboardClip(int from, int to) { m_board->moveClip(from, to); }

    /// Cuts the clip that plays; on that clip's own button it only stops.
    void playSoundboardClip(int index);
    void stopSoundboard() { m_board->stop(); }
    void finishSoundboardClip() { m_board->finishClip(); }
    void reportSoundboardError(const QString &message) { m_board->reportError(message); }

    void showSoundboardDialog() { m_board->showDialog(); }
    void hideSoundboardDialog() { m_board->hideDialog(); }
    void openSoundboardFolder();
    void browseSoundboardCatalog();

private:
    KestSoundboardController *const m_board = new KestSoundboardController(&m_notify);
    QString m_folder;
    LatestJob m_scan;
    std::shared_ptr<SoundboardSetsWriter> m_writer; ///< Null until the sets are read.
};

} // namespace kest::qtquick
