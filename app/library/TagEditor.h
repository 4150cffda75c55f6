#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Reads and writes the tags of MP3 files.
class TagEditor : public Feature
{
public:
    using Feature::Feature;

    QString fileEditorFolder() const { return m_fileEditorFolder; }
    QVariantList fileEditorRows() const { return m_fileEditorRows; }
    QVariantMap fileEditorTag() const { return m_fileEditorTag; }
    QString fileEditorStatus() const { return m_fileEditorStatus; }
    bool fileEditorVisible() const { return m_fileEditorVisible; }

    void showFileEditor();
    void hideFileEditor();
    void loadFileEditorFolder(const QString &folderUrl);
    void selectFileEditorFile(int rowIndex);
    QString fileEditorTagPreview(int rowIndex);
    bool saveFileEditorTag(const QString &title, const QString &artist, const QString &album, const QString &year,
                           const QString &track, const QString &genre, const QString &comment);

private:
    QString m_fileEditorFolder;
    QVariantList m_fileEditorRows;
    QVariantMap m_fileEditorTag;
    QString m_fileEditorStatus;
    bool m_fileEditorVisible = false;
};

} // namespace kest::qtquick
