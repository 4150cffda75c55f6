#pragma once
#include "base/Feature.h"
#include "library/Mp3Tags.h"
#include "library/RowListModel.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

struct Mp3Folder;

/// Reads and writes the tags of the MP3 files in one folder.
class TagEditor : public Feature
{
public:
    using Feature::Feature;

    QString fileEditorFolder() const { return m_folder; }
    QVariantList fileEditorRows() const { return m_rows.rows(); }
    QObject *fileEditorRowModel() { return &m_rows; }
    QVariantMap fileEditorTag() const { return m_shownTag; }
    QString fileEditorStatus() const { return m_status; }
    bool fileEditorVisible() const { return m_visible; }

    void showFileEditor();
    void hideFileEditor();
    /// Lists in the background. The folder shown so far stays usable until the new one takes its place.
    void loadFileEditorFolder(const QString &folderUrl);
    void selectFileEditorFile(int rowIndex);
    QString fileEditorTagPreview(int rowIndex);
    /// Writes the fields that differ from `fileEditorTag`, and nothing when none does.
    bool saveFileEditorTag(const QString &title, const QString &artist, const QString &album, const QString &year,
                           const QString &track, const QString &genre, const QString &comment);

private:
    void showFolder(Mp3Folder folder);
    void readTag(int rowIndex);
    void report(const QString &status);

    bool m_visible = false;
    QString m_status = u"Choose a folder to edit MP3 tags"_s;
    LatestJob m_listing;
    QString m_folder;
    QStringList m_fileEditorPaths;
    RowListModel m_rows;
    int m_fileEditorSelectedIndex = -1;
    Mp3Tag m_tag;
    QVariantMap m_shownTag;
};

} // namespace kest::qtquick
