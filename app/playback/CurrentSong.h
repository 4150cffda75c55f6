#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QUrl>

class QIODevice;

namespace kest::qtquick {

/// The loaded song and the media the player reads.
class CurrentSong : public Feature
{
public:
    using Feature::Feature;

    QString currentSinger() const { return m_currentSinger; }
    QString currentTitle() const { return m_currentTitle; }
    QString currentArtist() const { return m_currentArtist; }
    QString currentPath() const { return m_currentPath; }
    QString currentCdgPath() const { return m_currentCdgPath; }
    QUrl currentMediaUrl() const { return m_currentMediaUrl; }
    QIODevice *currentMediaDevice() const { return m_currentMediaDevice; }

    /// Takes over what the event says of the loaded song.
    void refreshCurrentPlayback();

private:
    QString m_currentSinger;
    QString m_currentTitle;
    QString m_currentArtist;
    QString m_currentPath;
    QString m_currentCdgPath;
    QUrl m_currentMediaUrl;
    QIODevice *m_currentMediaDevice = nullptr;
};

} // namespace kest::qtquick
