#pragma once
#include "base/Feature.h"

#include <QHash>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// A look at the next song, picture included, and at the selected singer's song.
class QueuedPreview : public Feature
{
public:
    using Feature::Feature;

    // What Play would start
    QString queuedPreviewTitle() const { return m_queuedPreviewTitle; }
    QString queuedPreviewSinger() const { return m_queuedPreviewSinger; }
    QString queuedPreviewCdgPath() const { return m_queuedPreviewCdgPath; }
    QString queuedPreviewCdgFrameDataUrl() const { return m_queuedPreviewCdgFrameDataUrl; }
    void refreshNextPerformance();

    // The selected singer's song: the loaded one, or the first in the queue
    QVariantMap selectedSingerPreviewEntry() const;
    bool selectedSingerHasQueuedSong() const { return !selectedSingerPreviewEntry().isEmpty(); }
    bool selectedSingerReadyForPlayback() const;
    QString selectedSingerPreviewTitle() const;
    QString selectedSingerPreviewSinger() const;
    QString selectedSingerPreviewCdgPath() const;
    double selectedSingerPreviewDurationMilliseconds() const;

private:
    QVariantMap nextEntry() const;
    void renderThumbnail();

    QString m_queuedPreviewTitle;
    QString m_queuedPreviewSinger;
    QString m_queuedPreviewCdgPath;
    QString m_queuedPreviewCdgFrameDataUrl;
    quint64 m_queuedPreviewGeneration = 0;
    bool m_thumbnailPending = false;
    KestMediaWorkQueue::CancelFlag m_queuedPreviewCancel;
    QHash<QString, QString> m_cdgThumbnailCache;
    QStringList m_cdgThumbnailOrder;
};

} // namespace kest::qtquick
