#pragma once
#include "base/LatestJob.h"
#include "playback/MediaBuffer.h"
#include "soundboard/SoundboardSets.h"

#include <QAudioOutput>
#include <QIODevice>
#include <QObject>
#include <QUrl>

namespace kest::qtquick {

struct MediaRead;

/// The saved sets, the one that is shown with its unsaved edits, and the clip that sounds. Reading and writing files is
/// left to `Soundboard`. An index outside the buttons or sets acts on nothing.
class KestSoundboardController : public QObject
{
    Q_OBJECT
    Q_PROPERTY(bool initialized READ initialized NOTIFY changed)
    Q_PROPERTY(QStringList sets READ sets NOTIFY changed)
    Q_PROPERTY(int setIndex READ setIndex NOTIFY changed)
    Q_PROPERTY(QStringList clips READ clips NOTIFY changed)
    Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
    Q_PROPERTY(QString activeClip READ activeClip NOTIFY changed)
    Q_PROPERTY(QUrl mediaUrl READ mediaUrl NOTIFY changed)
    Q_PROPERTY(QIODevice *mediaDevice READ mediaDevice NOTIFY changed)
    Q_PROPERTY(bool dialogVisible READ dialogVisible NOTIFY changed)

public:
    using QObject::QObject;

    // Sets
    bool initialized() const { return !m_sets.isEmpty(); }
    void applyLoadedClips(const SoundboardCatalog &catalog);
    QStringList sets() const;
    /// -1 while a new set is being built.
    int setIndex() const { return m_setIndex; }
    bool dirty() const { return m_dirty; }
    /// Answers the set's name; nothing while there are unsaved edits.
    Q_INVOKABLE QString selectSet(int index);
    Q_INVOKABLE void createSet();
    Q_INVOKABLE void discardChanges();
    /// Keeps the shown set under that name, and answers what is to be written; nothing when it is refused.
    std::optional<SoundboardSetsDocument> saveSet(const QString &name);
    void reportSaveFailure(const QString &error);

    // The buttons of the shown set
    QStringList clips() const;
    Q_INVOKABLE QString clipPath(int index) const { return m_clips.value(index).path; }
    /// Index -1 adds a button, named after its file when the name is blank.
    Q_INVOKABLE void editClip(int index, const QString &name, const QString &fileUrl);
    Q_INVOKABLE void moveClip(int from, int to);
    Q_INVOKABLE void deleteClip(int index);

    // Playing
    /// The button whose clip is being read or plays.
    QString activeClip() const { return m_activeClip; }
    /// Both are there once the clip is in memory.
    QUrl mediaUrl() const;
    QIODevice *mediaDevice() const { return m_media.device(); }
    /// Answers the file to read as `pendingLoad`; nothing when the press was the second one and stopped the clip.
    std::optional<QString> beginPlayback(int index);
    LatestJob &pendingLoad() { return m_load; }
    void finishClipLoad(const QString &path, const MediaRead &file);
    /// Before each clip, since a player on an unplugged output hangs. An empty id is the system's default. False, and
    /// reported, when that output is not there.
    Q_INVOKABLE bool routeToOutput(QAudioOutput *output, const QString &deviceId);
    /// To be called when no output is left: Qt's player would go on for ever, or crash.
    void endSilencedClip();
    Q_INVOKABLE void stop();
    Q_INVOKABLE void finishClip();
    Q_INVOKABLE void reportError(const QString &message);

    bool dialogVisible() const { return m_dialogVisible; }
    Q_INVOKABLE void showDialog();
    Q_INVOKABLE void hideDialog();

Q_SIGNALS:
    void changed();
    void statusChanged(const QString &status);
    void soundboardError();
    void refreshRequested();

private:
    bool isButton(int index) const { return index >= 0 && index < m_clips.size(); }
    bool isActivePath(const QString &path) const { return m_activePath == path; }
    void showSet(int index);
    void edited();
    void endClip(const QString &status);
    void tell(const QString &status);

    QList<SoundboardSet> m_sets;
    int m_setIndex = 0;
    QList<SoundboardClip> m_clips;
    bool m_dirty = false;
    QString m_activeClip;
    QString m_activePath;
    MediaBuffer m_media{*this};
    LatestJob m_load;
    bool m_dialogVisible = false;
};

} // namespace kest::qtquick
