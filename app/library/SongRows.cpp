#include "library/SongRows.h"

#include "base/Literals.h"
#include "base/TextChoice.h"
#include "kest_disc_codes.h"

#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QRegularExpression>

#include <set>

namespace kest::qtquick {

QString formatLabel(const QString &format, const QString &path)
{
    const QString label = format.trimmed();
    return (label.isEmpty() ? QFileInfo(path).suffix() : label).toUpper();
}

QString discCode(const QString &path)
{
    const QStringList parts = QFileInfo(path).completeBaseName().split(u" - "_s);
    return parts.size() > 2 && core::looksLikeDiscCode(parts.first().toStdString()) ? parts.first().trimmed()
                                                                                    : QString();
}

QStringList discCodesOfTwins(const QStringList &texts, const QList<SongRow> &songs)
{
    QHash<QString, int> counts;
    for (const QString &text : texts)
        ++counts[text];
    QStringList discs;
    for (qsizetype row = 0; row < texts.size(); ++row) {
        const QString &path = songs.at(row).path;
        const bool isTwin = counts.value(texts[row]) > 1;
        discs.append(isTwin ? orElse(discCode(path), QFileInfo(path).dir().dirName()) : QString());
    }
    return discs;
}

QString songRowText(const SongRow &row)
{
    const QString title = row.title.isEmpty() ? u"Untitled"_s : row.title;
    return row.artist.isEmpty() ? title : row.artist + u" - "_s + title;
}

QList<int> selectedSongIds(const QList<SongRow> &rows, const QVariantList &rowNumbers)
{
    std::set<int> chosen;
    for (const QVariant &number : rowNumbers) {
        bool isNumber = false;
        const int row = number.toInt(&isNumber);
        if (isNumber && row >= 0 && row < rows.size())
            chosen.insert(row);
    }
    QList<int> songIds;
    for (const int row : chosen)
        songIds.append(rows.at(row).songId);
    return songIds;
}

QString normalizedProviderFilter(const QString &code)
{
    static const QRegularExpression providerCode(u"^(?:\\?|[A-Za-z0-9]{1,3})\\z"_s);
    return providerCode.match(code).hasMatch() ? code.toUpper() : QString();
}

} // namespace kest::qtquick
