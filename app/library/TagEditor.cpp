#include "library/TagEditor.h"

#include "library/MediaFolders.h"
#include "library/Mp3Folder.h"
#include "platform/LocalPaths.h"

#include <QFileInfo>

namespace kest::qtquick {

namespace {

QVariantMap tagMap(const Mp3Tag &tag, const QString &path, int index)
{
    QVariantMap map{
        {u"path"_s, path}, {u"fileName"_s, QFileInfo(path).fileName()}, {u"loaded"_s, tag.loaded}, {u"index"_s, index}};
    if (!tag.ok) {
        map.insert(u"error"_s, tag.error);
        return map;
    }
    for (const auto &[key, text] : tag.fields.asKeyValueRange())
        map.insert(key, text);
    map.insert(u"karaokeProvider"_s, tag.karaokeProvider);
    map.insert(u"karaokeProviderSource"_s, tag.karaokeProviderSource);
    return map;
}

} // namespace

void TagEditor::showFileEditor()
{
    m_visible = true;
    const QString mediaFolder = m_features.mediaFolders->mediaFolder();
    if (m_folder.isEmpty() && !m_listing.isRunning() && !mediaFolder.isEmpty())
        loadFileEditorFolder(mediaFolder);
    else
        tell(u"MP3 Tag Editor visible"_s);
}

void TagEditor::hideFileEditor()
{
    m_visible = false;
    tell(u"MP3 Tag Editor hidden"_s);
}

void TagEditor::loadFileEditorFolder(const QString &folderUrl)
{
    inBackground<std::optional<Mp3Folder>>(
        m_listing,
        [path = localPathFromUrlText(folderUrl)](const std::atomic_bool &cancelled) {
            return listMp3Folder(path, cancelled);
        },
        [this](std::optional<Mp3Folder> folder) {
            if (folder)
                showFolder(std::move(*folder));
            else
                report(u"Choose a readable folder"_s);
        },
        [this](const QString &why) { report(why); });
    m_status = u"Looking for MP3 files..."_s;
    Q_EMIT m_notify.changed();
}

void TagEditor::showFolder(Mp3Folder folder)
{
    m_fileEditorSelectedIndex = -1;
    m_tag = {};
    m_shownTag.clear();
    m_folder = folder.path;
    m_fileEditorPaths.swap(folder.files);
    folder.rows = m_rows.replace(std::move(folder.rows));
    // Giving back the rows of a large folder takes longer than a frame.
    inBackground<bool>(
        [former = std::move(folder)]() mutable {
            former = {};
            return true;
        },
        [](bool) {}, [](const QString &) {});
    m_status = u"%1 MP3 files"_s.arg(m_rows.count());
    tell(u"MP3 Tag Editor loaded %1"_s.arg(QFileInfo(m_folder).fileName()));
}

void TagEditor::selectFileEditorFile(int rowIndex)
{
    if (rowIndex < 0 || rowIndex >= m_fileEditorPaths.size())
        return;
    readTag(rowIndex);
    report(m_tag.ok ? u"Editing %1"_s.arg(QFileInfo(m_fileEditorPaths.at(rowIndex)).fileName()) : m_tag.error);
}

void TagEditor::readTag(int rowIndex)
{
    const QString &path = m_fileEditorPaths.at(rowIndex);
    m_fileEditorSelectedIndex = rowIndex;
    m_tag = readFileEditorTag(path);
    m_shownTag = tagMap(m_tag, path, rowIndex);
}

QString TagEditor::fileEditorTagPreview(int rowIndex)
{
    if (rowIndex < 0 || rowIndex >= m_fileEditorPaths.size())
        return {};
    const Mp3Tag tag = readFileEditorTag(m_fileEditorPaths.at(rowIndex));
    if (!tag.ok)
        return tag.error;
    QStringList lines;
    for (const QString &label :
         {u"Title"_s, u"Artist"_s, u"Album"_s, u"Year"_s, u"Track"_s, u"Genre"_s, u"Comment"_s}) {
        if (const QString text = tag.fields.value(label.toLower()).trimmed(); !text.isEmpty())
            lines.append(u"%1: %2"_s.arg(label, text));
    }
    return lines.isEmpty() ? u"No ID3 text fields detected"_s : lines.join(u'\n');
}

bool TagEditor::saveFileEditorTag(const QString &title, const QString &artist, const QString &album,
                                  const QString &year, const QString &track, const QString &genre,
                                  const QString &comment)
{
    const int index = m_fileEditorSelectedIndex;
    if (index < 0) {
        report(u"Select an MP3 before saving"_s);
        return false;
    }
    const QString path = m_fileEditorPaths.at(index);
    TagFields edits{{u"title"_s, title}, {u"artist"_s, artist}, {u"album"_s, album},    {u"year"_s, year},
                    {u"track"_s, track}, {u"genre"_s, genre},   {u"comment"_s, comment}};
    edits.removeIf([this](TagFields::iterator edit) { return edit.value() == m_tag.fields.value(edit.key()); });

    QString error;
    bool saved = edits.isEmpty() || writeFileEditorTag(path, edits, error);
    if (saved) {
        readTag(index);
        saved = m_tag.ok;
        error = m_tag.error;
    }
    if (!saved) {
        report(error.isEmpty() ? u"Could not save ID3 tag"_s : error);
        return false;
    }
    m_rows.updateRow(index, mp3FileRow(path));
    report(u"Saved %1"_s.arg(QFileInfo(path).fileName()));
    return true;
}

void TagEditor::report(const QString &status)
{
    m_status = status;
    tell(status);
}

} // namespace kest::qtquick
