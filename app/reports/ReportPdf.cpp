#include "reports/ReportPdf.h"

#include "base/Literals.h"
#include "base/OneLine.h"
#include "reports/ReportFiles.h"

#include <QDate>
#include <QFontMetricsF>
#include <QGuiApplication>
#include <QLocale>
#include <QPainter>
#include <QPdfWriter>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int margin = 36; // All lengths are points.

QFont sized(double pointSize, bool bold = false)
{
    QFont font = QGuiApplication::font();
    font.setPointSizeF(pointSize);
    if (bold)
        font.setWeight(QFont::Bold);
    return font;
}

class PagePainter
{
public:
    PagePainter(QPdfWriter &writer, QPainter &painter, const PdfReport &report)
        : m_painter(painter)
        , m_report(report)
        , m_page(writer.pageLayout().paintRectPixels(writer.resolution()))
        , m_metrics(report.fonts.body, &writer)
        , m_columns(report.twoColumns ? 2 : 1)
        , m_gutter(report.twoColumns ? 24 : 0)
        , m_columnWidth((m_page.width() - 2 * margin - m_gutter) / m_columns)
        , m_linesPerColumn(std::max(1, (m_page.bottom() - m_page.top() - 150) / report.lineHeight))
    {}

    int pageCount() const { return std::max(1, int((m_report.lines.size() + linesPerPage() - 1) / linesPerPage())); }

    void draw(int page)
    {
        m_painter.fillRect(m_page, Qt::white);
        drawHead();
        drawBody(qsizetype(page - 1) * linesPerPage());
        use(m_report.fonts.footer, 0x6b6b6b);
        drawText({m_page.right() - 136, m_page.bottom() - margin, 100, 16},
                 u"Page %1 of %2"_s.arg(page).arg(pageCount()), Qt::AlignRight);
    }

private:
    int linesPerPage() const { return m_linesPerColumn * m_columns; }

    void use(const QFont &font, QRgb color)
    {
        m_painter.setFont(font);
        m_painter.setPen(QColor(color));
    }
    /// Unclipped: a fallback font, as for Japanese, may be taller than the line.
    void drawText(const QRect &box, const QString &text, Qt::Alignment alignment = Qt::AlignLeft)
    {
        m_painter.drawText(box, int(alignment | Qt::AlignVCenter) | Qt::TextSingleLine | Qt::TextDontClip, text);
    }

    void drawHead()
    {
        const int left = m_page.left() + margin, width = m_page.width() - 2 * margin;
        use(m_report.fonts.title, 0x000000);
        drawText({left, m_page.top() + margin, width, 24}, oneLine(m_report.title));
        use(m_report.fonts.subtitle, 0x474747);
        drawText({left, m_page.top() + 61, width, 18}, oneLine(m_report.subtitle));
        m_painter.setPen(QPen(QColor(0xd1d1d1), 1));
        m_painter.drawLine(left, m_page.top() + 83, m_page.right() - margin, m_page.top() + 83);
    }

    void drawBody(qsizetype first)
    {
        use(m_report.fonts.body, 0x000000);
        const int count = int(std::min<qsizetype>(linesPerPage(), m_report.lines.size() - first));
        for (int at = 0; at < count; ++at) {
            const int x = m_page.left() + margin + at / m_linesPerColumn * (m_columnWidth + m_gutter);
            const int y = m_page.top() + 94 + at % m_linesPerColumn * m_report.lineHeight;
            drawText({x, y, m_columnWidth, m_report.lineHeight},
                     m_metrics.elidedText(oneLine(m_report.lines[first + at]), Qt::ElideRight, m_columnWidth));
        }
    }

    QPainter &m_painter;
    const PdfReport &m_report;
    const QRect m_page;
    const QFontMetricsF m_metrics; ///< The writer's: the screen's would cut lines that fit.
    const int m_columns;
    const int m_gutter;
    const int m_columnWidth;
    const int m_linesPerColumn;
};

} // namespace

ReportPdfFonts reportPdfFonts(double bodyPointSize)
{
    return {sized(18, true), sized(9.5), sized(bodyPointSize), sized(8)};
}

bool writePdfReport(const QString &path, const PdfReport &report, const std::atomic_bool &cancelled)
{
    return writeReportFile(path, [&](QIODevice &file) {
        QPdfWriter writer(&file);
        writer.setResolution(72);
        writer.setPageSize(QPageSize(QPageSize::A4));
        writer.setPageOrientation(report.landscape ? QPageLayout::Landscape : QPageLayout::Portrait);
        writer.setTitle(report.documentTitle.isEmpty() ? report.title : report.documentTitle);
        writer.setCreator(u"Kest"_s);
        QPainter painter;
        if (!painter.begin(&writer))
            return false;
        PagePainter pages(writer, painter, report);
        for (int page = 1; page <= pages.pageCount(); ++page) {
            if (cancelled || (page > 1 && !writer.newPage()))
                return false;
            pages.draw(page);
        }
        return painter.end();
    });
}

QString reportDateText()
{
    return QLocale().toString(QDate::currentDate(), QLocale::ShortFormat);
}

QString songLabel(const QString &artist, const QString &title)
{
    return artist.isEmpty() ? title : u"%1 - %2"_s.arg(artist, title);
}

} // namespace kest::qtquick
