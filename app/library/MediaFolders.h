#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// A folder as the settings keep it: a local path without a closing separator.
QString normalizedMediaFolderPath(const QString &folder);
/// Each folder once, in the given order, without blank ones.
QStringList normalizedMediaFolderList(const QStringList &folders);

/// The folders the songs come from, and whether they can be reached.
class MediaFolders : public Feature
{
public:
    using Feature::Feature;

    QString mediaFolder() const { return settings.mediaFolder; }
    QVariantList mediaFolderSources() const { return m_mediaFolderSources; }
    int activeMediaFolderSourceCount() const { return m_activeMediaFolderSourceCount; }
    bool mediaFolderAvailable() const { return m_mediaFolderAvailable; }
    QString mediaFolderAttentionText() const { return m_mediaFolderAttentionText; }

    void scanMediaFolder(const QString &folderPath);
    void addMediaFolderSource(const QString &folderPath);
    void updateMediaFolderSource(int index, const QString &folderPath);
    void removeMediaFolderSource(int index);
    void setMediaFolderSourceActive(int index, bool active);
    void rebuildActiveMediaFolders(bool fullRefresh);

    void refreshQueueMediaIssues();

    /// "Missing media", "Missing CDG" or nothing.
    QString queueMediaIssue(const QString &path, const QString &cdgPath) const;

    /// What stays between nights.
    struct Settings
    {
        QString mediaFolder;      ///< The first active folder.
        QStringList mediaFolders; ///< All known ones, in the DJ's order.
        QStringList activeMediaFolders;
    } settings;

private:
    QVariantList m_mediaFolderSources;
    int m_activeMediaFolderSourceCount = 0;
    bool m_mediaFolderAvailable = false;
    QString m_mediaFolderAttentionText = QStringLiteral("Media folder unavailable - open Settings > Media");
};

} // namespace kest::qtquick
