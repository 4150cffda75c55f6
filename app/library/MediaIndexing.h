#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Keeps the library in step with the index that the indexer publishes.
class MediaIndexing : public Feature
{
public:
    using Feature::Feature;

    bool fullMediaRefreshAtStartup() const { return settings.fullMediaRefreshAtStartup; }
    void setFullMediaRefreshAtStartup(bool value);
    bool skipStartupMediaIndex() const { return settings.skipStartupMediaIndex; }
    void setSkipStartupMediaIndex(bool value);
    bool mediaIndexing() const { return m_mediaIndexing; }
    quint64 mediaIndexProgressProcessed() const { return m_mediaIndexProgressProcessed; }
    quint64 mediaIndexProgressTotal() const { return m_mediaIndexProgressTotal; }
    QString mediaIndexProgressText() const { return m_mediaIndexProgressText; }
    int songCount() const { return m_songCount; }

    void rebuildMediaIndex(const QString &folderPath, bool fullRefresh);

    void readSongCount();

    /// What stays between nights.
    struct Settings
    {
        bool fullMediaRefreshAtStartup = false;
        bool skipStartupMediaIndex = false;
    } settings;

private:
    bool m_mediaIndexing = false;
    quint64 m_mediaIndexProgressProcessed = 0;
    quint64 m_mediaIndexProgressTotal = 0;
    QString m_mediaIndexProgressText = QStringLiteral("Media index not loaded");
    int m_songCount = 0;
};

} // namespace kest::qtquick
