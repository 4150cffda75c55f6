#pragma once
#include "platform/FileStamp.h"

#include <QFile>
#include <QMap>
#include <QSaveFile>
#include <QString>

namespace kest::qtquick {

/// The ID3v2 tag of an MP3 file, as the tag editor reads and writes it. Any thread.

/// Texts by the tag library's names: "title", "artist", "album", "year", "track", "genre", "comment".
using TagFields = QMap<QString, QString>;

struct Mp3Tag
{
    bool ok = false;
    QString error;
    bool loaded = false; ///< The file has a tag.
    qint64 audioOffset = 0;
    TagFields fields;
    QString karaokeProvider;
    QString karaokeProviderSource; ///< "metadata", "filename" or nothing.
};

/// By its suffix, or else by its first bytes.
bool isEditableMp3File(const QString &path);
Mp3Tag readFileEditorTag(const QString &path);

/// Replaces a file by a copy with another tag. Until `commit` succeeds the file stays as it is.
class Mp3TagRewrite
{
public:
    explicit Mp3TagRewrite(const QString &path) : m_source(path), m_copy(path) {}

    /// Writes the copy beside the file. Frames of fields that are not named are kept byte for byte.
    [[nodiscard]] bool prepare(const TagFields &edits);
    /// Refuses when somebody else changed or replaced the file meanwhile.
    [[nodiscard]] bool commit();
    /// Why a step failed; may be empty.
    QString error() const { return m_error; }

private:
    bool copyAudio(qint64 audioOffset);
    bool fail(const QString &error);

    QFile m_source;
    QSaveFile m_copy;
    std::optional<FileStamp> m_opened;
    bool m_copiedAll = false;
    QString m_error;
};

/// Both steps in one.
[[nodiscard]] bool writeFileEditorTag(const QString &path, const TagFields &edits, QString &error);

} // namespace kest::qtquick
