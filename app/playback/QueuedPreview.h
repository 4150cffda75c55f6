#pragma once
#include "base/Feature.h"

#include <QHash>
#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// A look at the next song, picture included, and at the selected singer's song.
class QueuedPreview : public Feature
{
public:
    using Feature::Feature;

    // What Play would start
    QString queuedPreviewTitle() const { return m_queuedPreviewTitle; }
    QString queuedPreviewSinger() const { return m_queuedPreviewSinger; }
    /// 0 while it is unknown.
    double queuedPreviewDurationMilliseconds() const;
    QString queuedPreviewCdgPath() const { return m_queuedPreviewCdgPath; }
    QString queuedPreviewCdgFrameDataUrl() const { return m_queuedPreviewCdgFrameDataUrl; }
    void refreshNextPerformance();

    // The selected singer's song: the loaded one, or the first in the queue
    /// The entry's id is 0 when it is the loaded song.
    std::optional<QueueEntry> selectedSingerPreviewEntry() const;
    bool selectedSingerHasQueuedSong() const { return selectedSingerPreviewEntry().has_value(); }
    bool selectedSingerReadyForPlayback() const;
    QString selectedSingerPreviewTitle() const;
    QString selectedSingerPreviewSinger() const;
    QString selectedSingerPreviewCdgPath() const;
    double selectedSingerPreviewDurationMilliseconds() const;

private:
    struct Thumbnail
    {
        QString key;
        QString frameDataUrl;
    };

    void renderThumbnail();
    void showThumbnail(const Thumbnail &thumbnail);

    QString m_queuedPreviewTitle;
    QString m_queuedPreviewSinger;
    QString m_queuedPreviewPath;
    QString m_queuedPreviewCdgPath;
    QString m_queuedPreviewCdgFrameDataUrl;
    LatestJob m_thumbnail;
    QHash<QString, QString> m_cdgThumbnailCache;
    QStringList m_cdgThumbnailOrder;
};

} // namespace kest::qtquick
