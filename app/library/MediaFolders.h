#pragma once
#include "base/Feature.h"

#include <QHash>
#include <QString>
#include <QVariant>

class QFileSystemWatcher;

namespace kest::qtquick {

/// A folder as the settings keep it: a local path without a closing separator.
QString normalizedMediaFolderPath(const QString &folder);
/// Each folder once, in the given order, without blank ones.
QStringList normalizedMediaFolderList(const QStringList &folders);

/// What the operator reads about the first folder; empty when all is well.
QString mediaFolderAttentionTextFor(const QString &folder, bool available);

/// What is wrong with a queued song, by its media path and CD+G path together.
using QueueMediaIssues = QHash<QString, QString>;

/// The folders the songs come from, and whether they can be reached.
class MediaFolders : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    QString mediaFolder() const { return settings.mediaFolder; }
    QVariantList mediaFolderSources() const;
    int activeMediaFolderSourceCount() const { return int(activeFolders().size()); }
    bool mediaFolderAvailable() const { return m_mediaFolderAvailable; }
    QString mediaFolderAttentionText() const { return m_mediaFolderAttentionText; }

    void scanMediaFolder(const QString &folderPath);
    void addMediaFolderSource(const QString &folderPath);
    void updateMediaFolderSource(int index, const QString &folderPath);
    void removeMediaFolderSource(int index);
    void setMediaFolderSourceActive(int index, bool active);
    void rebuildActiveMediaFolders(bool fullRefresh);

    QStringList activeFolders() const { return normalizedMediaFolderList(settings.activeMediaFolders); }

    /// Looks whether the first folder can be reached. Runs by itself after every change here and every few seconds.
    void refreshMediaLocationState();

    /// Looks for the files of the queued songs.
    void refreshQueueMediaIssues();
    /// "Missing media", "Missing CDG" or nothing.
    QString queueMediaIssue(const QString &path, const QString &cdgPath) const;
    /// Whether the last look found files of some queued songs and missed those of others. When all are away, it is
    /// their drive, and none is worse than another.
    bool missesSomeQueuedMedia() const { return m_missesSomeQueuedMedia; }
    /// Whether the last look missed the song itself, not only its lyrics.
    bool missesQueuedMedia(const QString &path, const QString &cdgPath) const;

    /// What stays between nights.
    struct Settings
    {
        QString mediaFolder;      ///< The first active folder.
        QStringList mediaFolders; ///< All known ones, in the DJ's order.
        QStringList activeMediaFolders;
    } settings;

private:
    bool isEditableSource(int index) const;
    void refuse(const QString &reason);
    void choosePrimaryFolder();
    void saveAndCheck();
    /// After a folder was left, if one was.
    void indexActiveFolders(const QString &left = {});
    void applyMediaLocationState(const QString &folder, bool available);
    void applyQueueMediaIssues(const QueueMediaIssues &issues);

    bool m_mediaFolderAvailable = false;
    QString m_mediaFolderAttentionText = u"Media folder unavailable - open Settings > Media"_s;
    bool m_mediaLocationCheckInFlight = false;
    QFileSystemWatcher *m_watcher = nullptr;

    QueueMediaIssues m_queueMediaIssues;
    bool m_missesSomeQueuedMedia = false;
    LatestJob m_queueMediaCheck;
    bool m_queueMediaCheckOwed = false; ///< One was asked for during another.
};

} // namespace kest::qtquick
