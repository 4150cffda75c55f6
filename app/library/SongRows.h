#pragma once
#include <QList>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// What the search and the library window share: which songs are asked for, and what a found one is.

struct SongSearchFilters
{
    int fieldMode = 0; ///< 1 title, 2 artist, else all fields.
    bool anyWord = false;
    bool hideRecent = false;
    bool venueFavorites = false;
    QString provider; ///< A provider code, "?" for songs without one, or empty for all.

    bool operator==(const SongSearchFilters &) const = default;
};

struct SongRow
{
    int songId = 0;
    QString title;
    QString artist;
    QString path;
    QString cdgPath;
    QString format; ///< As the library has it; may be empty.
};

/// The format as a short label; without one, the suffix of the file.
QString formatLabel(const QString &format, const QString &path);
/// The place on a disc that the file is named after, such as "SC8125-04"; empty without one.
QString discCode(const QString &path);
/// For each text that stands there more than once, the disc code of its song, which tells the versions apart.
QStringList discCodesOfTwins(const QStringList &texts, const QList<SongRow> &songs);
/// What goes to the clipboard: "Artist - Title".
QString songRowText(const SongRow &row);
/// The songs behind row numbers, each once, in the order of the rows. Numbers without a row are skipped.
QList<int> selectedSongIds(const QList<SongRow> &rows, const QVariantList &rowNumbers);

/// "SC" for "sc", "?" for "?"; anything that is no provider code gives an empty text.
QString normalizedProviderFilter(const QString &code);

} // namespace kest::qtquick
