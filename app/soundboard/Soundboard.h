#pragma once
#include "base/Feature.h"

#include <QString>
#include <QStringList>
#include <QUrl>

class QIODevice;

namespace kest::qtquick {

/// Short clips at the press of a button, in saved sets.
class Soundboard : public Feature
{
public:
    using Feature::Feature;

    QStringList soundboardClips() const { return m_soundboardClips; }
    QStringList soundboardSets() const { return m_soundboardSets; }
    int soundboardSetIndex() const { return m_soundboardSetIndex; }
    bool soundboardDirty() const { return m_soundboardDirty; }
    QString activeSoundboardClip() const { return m_activeSoundboardClip; }
    QUrl soundboardMediaUrl() const { return m_soundboardMediaUrl; }
    QIODevice *soundboardMediaDevice() const { return m_soundboardMediaDevice; }
    QString soundboardFolder() const { return m_soundboardFolder; }
    bool soundboardDialogVisible() const { return m_soundboardDialogVisible; }

    QString soundboardClipPath(int index);
    bool saveSoundboardSet(const QString &name);
    void selectSoundboardSet(int index);
    void createSoundboardSet();
    void discardSoundboardChanges();
    void editSoundboardClip(int index, const QString &name, const QString &fileUrl);
    void deleteSoundboardClip(int index);
    void moveSoundboardClip(int from, int to);
    void playSoundboardClip(int index);
    void stopSoundboard();
    void finishSoundboardClip();
    void reportSoundboardError(const QString &message);
    void showSoundboardDialog();
    void hideSoundboardDialog();
    void refreshSoundboardClips();
    void openSoundboardFolder();
    void browseSoundboardCatalog();

private:
    QStringList m_soundboardClips;
    QStringList m_soundboardSets;
    int m_soundboardSetIndex = 0;
    bool m_soundboardDirty = false;
    QString m_activeSoundboardClip;
    QUrl m_soundboardMediaUrl;
    QIODevice *m_soundboardMediaDevice = nullptr;
    QString m_soundboardFolder;
    bool m_soundboardDialogVisible = false;
};

} // namespace kest::qtquick
