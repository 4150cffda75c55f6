// The totals and top lists as table, text and print. They ignore what snapshots are set to leave out.
#include "reports/HistoryPanel.h"
#include "reports/ReportFiles.h"
#include "reports/ReportPdf.h"
#include "reports/Statistics.h"

#include <QJsonArray>

namespace kest::qtquick {

namespace {

/// A member of the statistics document, and what the table and the text call it.
struct Figure
{
    QString key;
    QString csvName;
    QString text;
};

const Figure totals[] = {
    {u"historyCount"_s, u"plays"_s, u"Plays: %1"_s},
    {u"uniqueSingers"_s, u"unique singers"_s, u"Unique singers: %1"_s},
    {u"uniqueSongs"_s, u"unique songs"_s, u"Unique songs: %1"_s},
    {u"uniqueArtists"_s, u"unique artists"_s, u"Unique artists: %1"_s},
};
const Figure topLists[] = {
    {u"topSingers"_s, u"singer"_s, u"Top Singers"_s},
    {u"topSongs"_s, u"song"_s, u"Top Songs"_s},
    {u"topArtists"_s, u"artist"_s, u"Top Artists"_s},
};

QString number(const QJsonValue &value)
{
    return QString::number(value.toInt());
}

QStringList statisticsCsvLines(const QJsonObject &document)
{
    QStringList lines{u"category,name,count"_s};
    for (const Figure &total : totals)
        lines.append(csvLine({u"summary"_s, total.csvName, number(document[total.key])}));
    for (const Figure &list : topLists) {
        for (const QJsonValue row : document[list.key].toArray())
            lines.append(csvLine({list.csvName, row[u"name"].toString(), number(row[u"count"])}));
    }
    return lines;
}

QStringList statisticsPdfLines(const QJsonObject &document)
{
    QStringList lines;
    for (const Figure &total : totals)
        lines.append(total.text.arg(number(document[total.key])));
    lines.append(QString());
    for (const Figure &list : topLists) {
        lines.append(list.text);
        for (const QJsonValue row : document[list.key].toArray())
            lines.append(u"%1  %2"_s.arg(number(row[u"count"]), row[u"name"].toString()));
        lines.append(QString());
    }
    return lines;
}

} // namespace

void Statistics::exportStatisticsText(const QString &path)
{
    if (const auto document = documentToExport()) {
        exportLines(path,
                    {u"txt"_s, u"Exporting statistics to text"_s, u"Statistics text exported"_s,
                     u"Statistics text export failed"_s},
                    QStringList{u"Kest Statistics"_s, QString()} + statisticsPdfLines(*document));
    }
}

void Statistics::exportStatisticsCsv(const QString &path)
{
    if (const auto document = documentToExport()) {
        exportLines(path,
                    {u"csv"_s, u"Exporting statistics to CSV"_s, u"Statistics CSV exported"_s,
                     u"Statistics CSV export failed"_s},
                    statisticsCsvLines(*document));
    }
}

void Statistics::exportStatisticsPdf(const QString &path, bool twoColumns, bool landscape)
{
    if (const auto document = documentToExport()) {
        exportPdf(path,
                  {u"pdf"_s, u"Exporting statistics to PDF"_s, u"Statistics PDF exported"_s,
                   u"Statistics PDF export failed"_s},
                  {.title = u"Statistics"_s,
                   .subtitle =
                       u"%1 performances - generated %2"_s.arg(number((*document)[u"historyCount"]), reportDateText()),
                   .lines = statisticsPdfLines(*document),
                   .twoColumns = twoColumns,
                   .landscape = landscape});
    }
}

std::optional<QJsonObject> Statistics::documentToExport()
{
    if (m_features.history->performanceCount() > 0)
        return statisticsDocument(false);
    tell(u"No statistics to export"_s);
    return std::nullopt;
}

} // namespace kest::qtquick
