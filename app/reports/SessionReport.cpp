#include "reports/SessionReport.h"

#include "base/Literals.h"
#include "base/OneLine.h"
#include "kest_index.h"
#include "reports/ReportFiles.h"
#include "reports/ReportPdf.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLocale>
#include <QRegularExpression>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumNameLength = 120;
constexpr qsizetype maximumNameBytes = 240; ///< With its suffix, and that of the temporary file, within 255.

/// The first word of a format is its suffix.
const std::pair<QString, ReportFormat> formatWords[] = {
    {u"csv"_s, ReportFormat::Csv},   {u"txt"_s, ReportFormat::Text}, {u"text"_s, ReportFormat::Text},
    {u"json"_s, ReportFormat::Json}, {u"gcf"_s, ReportFormat::Gcf},  {u"auto"_s, ReportFormat::Auto},
    {u"pdf"_s, ReportFormat::Pdf},
};

QString withoutForbiddenCharacters(QString name)
{
    static const QRegularExpression forbidden(uR"([\\/:*?"<>|]+)"_s);
    return oneLine(name.replace(forbidden, u"-"_s)).simplified();
}

QString withoutFormatSuffix(const QString &name)
{
    for (const auto &[word, format] : formatWords) {
        if (name.endsWith(u'.' + word, Qt::CaseInsensitive))
            return name.chopped(word.size() + 1).trimmed();
    }
    return name;
}

QString shortened(const QString &name)
{
    QString cut = name.left(maximumNameLength);
    while (!cut.isEmpty() && (cut.back().isHighSurrogate() || cut.toUtf8().size() > maximumNameBytes))
        cut.chop(1);
    return cut;
}

QString auditReportLine(const QVariantMap &row)
{
    const auto field = [&row](const char *key) { return row[QLatin1StringView(key)].toString().trimmed(); };
    QStringList parts{field("when"),     field("event"),
                      field("singer"),   songLabel(field("artist"), field("title")).trimmed(),
                      field("duration"), field("action")};
    parts.removeAll(QString());
    return parts.join(u" | "_s);
}

QStringList auditReportLines(const QVariantList &rows)
{
    QStringList lines;
    for (const QVariant &row : rows)
        lines.append(auditReportLine(row.toMap()));
    return lines;
}

QStringList auditCsvLines(const QVariantList &rows)
{
    static const QStringList keys = u"when event singer title artist duration action"_s.split(u' ');
    QStringList lines{u"time,event,singer,title,artist,duration,action"_s};
    for (const QVariant &value : rows) {
        const QVariantMap row = value.toMap();
        QStringList fields;
        for (const QString &key : keys)
            fields.append(row[key].toString());
        lines.append(csvLine(fields));
    }
    return lines;
}

QByteArray gcfOf(const QByteArray &json)
{
    QByteArray text;
    const auto keep = [](const char *data, size_t length, void *user) {
        static_cast<QByteArray *>(user)->append(data, qsizetype(length));
    };
    return kest_index_encode_gcf(json.constData(), size_t(json.size()), keep, &text) ? text : QByteArray();
}

} // namespace

std::optional<ReportFormat> reportFormatOf(const QString &word)
{
    for (const auto &[known, format] : formatWords) {
        if (known == word.trimmed().toLower())
            return format;
    }
    return std::nullopt;
}

EncodedReport encodeAuditReportDocument(const SessionReport &report, ReportFormat format)
{
    const QJsonDocument document(QJsonObject{{u"exportedAt"_s, QDateTime::currentDateTimeUtc().toString(Qt::ISODate)},
                                             {u"rows"_s, QJsonArray::fromVariantList(report.rows)},
                                             {u"session"_s, QJsonObject::fromVariantMap(report.session)}});
    if (format == ReportFormat::Json)
        return {document.toJson(), format};
    const QByteArray compact = document.toJson(QJsonDocument::Compact), gcf = gcfOf(compact), json = compact + '\n';
    if (format == ReportFormat::Gcf || (!gcf.isEmpty() && gcf.size() < json.size()))
        return {gcf, ReportFormat::Gcf};
    return {json, ReportFormat::Json};
}

bool writeAuditReportFile(const QString &path, const SessionReport &report, ReportFormat format)
{
    if (format == ReportFormat::Csv)
        return writeReportLines(path, auditCsvLines(report.rows));
    const QString title = report.session.value(u"name"_s, u"Session History"_s).toString();
    const QString generated = QLocale().toString(QDateTime::currentDateTime(), QLocale::ShortFormat);
    const QStringList lines = auditReportLines(report.rows);
    if (format == ReportFormat::Text)
        return writeReportLines(path, QStringList{title, u"Generated %1"_s.arg(generated), QString()} + lines);
    Q_ASSERT(format == ReportFormat::Pdf);
    return writePdfReport(
        path,
        {.title = title, .subtitle = u"%1 rows - generated %2"_s.arg(lines.size()).arg(generated), .lines = lines});
}

QString auditReportDefaultName(const QString &sessionName)
{
    const QString name = sessionName.trimmed();
    return shortened(
        withoutForbiddenCharacters(u"Kest Session History - %1"_s.arg(name.isEmpty() ? u"Session"_s : name)));
}

QString auditReportFileName(const QString &typed, const QString &defaultName, ReportFormat format)
{
    const QString name = withoutFormatSuffix(withoutForbiddenCharacters(typed));
    const auto known = std::ranges::find(formatWords, format, &std::pair<QString, ReportFormat>::second);
    return u"%1.%2"_s.arg(shortened(name.isEmpty() ? defaultName : name), known->first);
}

} // namespace kest::qtquick
