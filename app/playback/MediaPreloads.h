#pragma once
#include "base/Feature.h"

#include <QDeadlineTimer>
#include <QHash>
#include <QStringList>

#include <map>

namespace kest::qtquick {

struct MediaRead;

/// Keeps the next songs in memory, so that a song change needs no disk. Bounded by files, by bytes, and together with
/// everything else that is played from memory.
class MediaPreloads : public Feature
{
public:
    using Feature::Feature;

    void refreshQueuedMediaPreloads();
    /// Empty when the file is not in memory.
    QByteArray preloadedBytes(const QString &path) const { return m_preloadCache.value(path); }
    int preloadedSongs() const { return int(m_preloadCache.size()); }

private:
    void scheduleQueuedMediaPreloads();
    bool preloadBudgetAllows() const;
    void startRead(const QString &path);
    void applyRead(const QString &path, const MediaRead &file);
    void storePreload(const QString &path, const QByteArray &bytes);
    void evictPreload(const QString &path);

    QStringList m_preloadWantedPaths;
    QHash<QString, QByteArray> m_preloadCache;
    QStringList m_preloadOrder; ///< The least recently stored first.
    qint64 m_preloadCacheBytes = 0;
    std::map<QString, LatestJob> m_preloadInFlight;
    QHash<QString, QDeadlineTimer> m_retryAt;
};

} // namespace kest::qtquick
