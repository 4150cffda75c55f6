#pragma once
#include "library/RowListModel.h"

#include <QDateTime>
#include <QFileSystemWatcher>
#include <QFutureWatcher>
#include <QTimer>

namespace kest::qtquick {

/// The visible entries of one folder, each with `name`, `isFolder` and `size`. They are read in the background, and
/// again when the folder changes; the rows are never those of another folder than the one last asked for.
///
/// Qt's FolderListModel mixes two folders up when it is given the next while it reads, and lists the working directory
/// when its first folder is missing or has a "#" in its name.
class FolderListing : public RowListModel
{
    Q_OBJECT
    Q_PROPERTY(bool loading READ loading NOTIFY replaced)

public:
    explicit FolderListing(QObject *owner);

    /// Folders, and the files that fit one of the patterns in any letter case. No pattern, no files. They are sorted by
    /// name as it is written, or with `foldersFirst` as a person would look for them.
    Q_INVOKABLE void show(const QString &path, const QStringList &patterns, bool foldersFirst);
    bool loading() const { return m_loading; }

private:
    void read();
    void watch();
    void take(QVariantList rows);

    QString m_path;
    QStringList m_patterns;
    bool m_foldersFirst = false;
    bool m_loading = true;
    QFutureWatcher<QVariantList> m_reading;
    QDateTime m_readSince;
    QFileSystemWatcher m_folderWatch;
    QTimer m_rereadDelay;
};

} // namespace kest::qtquick
