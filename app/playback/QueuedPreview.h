#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// A look at the next song and at the selected singer's song.
class QueuedPreview : public Feature
{
public:
    using Feature::Feature;

    QString queuedPreviewTitle() const { return m_queuedPreviewTitle; }
    QString queuedPreviewSinger() const { return m_queuedPreviewSinger; }
    QString queuedPreviewCdgPath() const { return m_queuedPreviewCdgPath; }
    QString queuedPreviewCdgFrameDataUrl() const { return m_queuedPreviewCdgFrameDataUrl; }
    bool selectedSingerHasQueuedSong() const { return m_selectedSingerHasQueuedSong; }
    bool selectedSingerReadyForPlayback() const { return m_selectedSingerReadyForPlayback; }
    QString selectedSingerPreviewTitle() const { return m_selectedSingerPreviewTitle; }
    QString selectedSingerPreviewSinger() const { return m_selectedSingerPreviewSinger; }
    QString selectedSingerPreviewCdgPath() const { return m_selectedSingerPreviewCdgPath; }
    double selectedSingerPreviewDurationMilliseconds() const { return m_selectedSingerPreviewDurationMilliseconds; }

private:
    QString m_queuedPreviewTitle;
    QString m_queuedPreviewSinger;
    QString m_queuedPreviewCdgPath;
    QString m_queuedPreviewCdgFrameDataUrl;
    bool m_selectedSingerHasQueuedSong = false;
    bool m_selectedSingerReadyForPlayback = false;
    QString m_selectedSingerPreviewTitle;
    QString m_selectedSingerPreviewSinger;
    QString m_selectedSingerPreviewCdgPath;
    double m_selectedSingerPreviewDurationMilliseconds = 0;
};

} // namespace kest::qtquick
