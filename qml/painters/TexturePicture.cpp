#include "TexturePicture.h"

#include "Sheet.h"

#include <QHash>

namespace kest::qtquick {

namespace {

constexpr QRgb white = Sheet::white, black = Sheet::black;

/// Stands in for a random number below 1.
double scatter(double position, double period)
{
    return (position - std::trunc(position / period) * period) / period;
}

struct Patterns
{
    Sheet &sheet;
    const double s; ///< The scale.
    const double ink;
    const double w = sheet.width, h = sheet.height;

    void pinstripe()
    {
        sheet.rows(0, 4 * s, h, 2, [this](double y) {
            sheet.bar(0, y, w, 1, white, ink);
            sheet.bar(0, y + 1, w, 1, black, ink);
        });
    }

    void brushedMetal() { grooves(3, true); }
    void phosphorLines() { grooves(5, false); }
    void cassetteGrooves() { grooves(9, false); }
    void grooves(double spacing, bool streaked)
    {
        sheet.rows(0, spacing * s, h, 2 * s + 1, [&](double y) {
            sheet.bar(0, y, w, s, black, ink);
            sheet.bar(0, y + s, w, s, white, ink);
            if (streaked)
                sheet.bar(std::fmod(37 * y, std::max(1.0, w)), y, w / 3, 1, white, ink);
        });
    }

    void enamel() { gloss(0.12, 0.38); }
    void softGloss() { gloss(0.3, 0.7); }
    void celGloss() { gloss(0.46, 0.47); }
    void gloss(double lightEnd, double darkStart)
    {
        QLinearGradient shine(0, 0, 0.35 * w, h * s);
        shine.setStops({{0, Qt::white}, {lightEnd, Qt::white}, {darkStart, Qt::black}, {1, Qt::white}});
        sheet.fill(shine, ink);
    }

    void neonGrain() { grain(1, 0); }
    void distressed() { grain(2, 8); }
    void grain(double shortest, double spread)
    {
        sheet.cells({}, {11 * s, 7 * s}, {6 + (shortest + spread) * s, 4 + s}, [&](double x, double y) {
            const double n = scatter(17 * x + 31 * y, 23);
            sheet.bar(x + 6 * n, y + 4 * n, (shortest + spread * n) * s, s, n > 0.5 ? white : black, ink);
        });
    }

    void micaNoise()
    {
        QLinearGradient sheen(0, 0, w, h);
        sheen.setStops({{0, Qt::white}, {0.36, QColor(0xDCE9F8)}, {0.72, QColor(0xF2F0EA)}, {1, Qt::black}});
        sheet.fill(sheen, 0.55 * ink);
        const double dot = std::max(1.0, s);
        sheet.cells({}, {8 * s, 6 * s}, {5 + dot, 4 + dot}, [&](double x, double y) {
            const double n = scatter(23 * x + 41 * y + 5, 31);
            sheet.bar(x + 5 * n, y + 4 * n, dot, dot, n > 0.45 ? white : 0x9BBBE3, ink * (0.08 + 0.1 * n));
        });
        sheet.bar(1, 1, w - 2, 2 * s, white, 0.18 * ink);
    }

    void midnightMist()
    {
        const double step = 8 * s;
        sheet.cells({-step, -step}, {2 * step, step}, {16 + 46 * s, 10 + 6 * s}, [this](double x, double y) {
            const double n = scatter(13 * x + 29 * y + 97, 37);
            const double wide = (18 + 28 * n) * s, tall = std::max(1.0, (2 + 4 * n) * s),
                         mist = ink * (0.16 + 0.22 * n);
            sheet.bar(x + 16 * n, y + 9 * n, wide, tall, n > 0.55 ? 0xD9F3FF : 0x8B7CFF, mist);
            sheet.bar(x + 16 * n + 0.35 * wide, y + 9 * n + tall, 0.55 * wide, 1, 0x6FD3FF, 0.55 * mist);
        });
        sheet.rows(3, 11 * s, h, 6, [this](double y) { sheet.bar(0, y + std::fmod(y, 5), w, 1, black, 0.45 * ink); });
    }

    void graphiteDust()
    {
        graphiteStrokes();
        graphiteSpecks();
        const double edge = std::max(4.0, 9 * s);
        sheet.bar(0, 0, w, edge, black, 0.34 * ink);
        sheet.bar(0, h - edge, w, edge, black, 0.34 * ink);
        sheet.bar(0, 0, edge, h, black, 0.34 * ink);
        sheet.bar(w - edge, 0, edge, h, black, 0.34 * ink);
        sheet.bar(0.45 * edge, 0.55 * edge, std::max(1.0, w - 1.2 * edge), 1, 0xF5EEDC, 0.22 * ink);
        sheet.bar(0.55 * edge, 0.45 * edge, 1, std::max(1.0, h - 1.2 * edge), 0xF5EEDC, 0.22 * ink);
    }
    void graphiteStrokes()
    {
        sheet.rows(-0.15 * h, 5 * s, h + 12 * s, 0.1 * w + 13 + s, [this](double y) {
            const double n = scatter(19 * y + 7 * w, 41);
            sheet.shallowLine({-12 * s + 9 * n, y + 7 * n, w + 12 * s, y + 0.1 * w + 12 * n},
                              std::max(1.0, (n > 0.65 ? 2 : 1) * s), n > 0.48 ? 0xF4EEDF : black,
                              ink * (0.1 + 0.18 * n));
        });
    }
    void graphiteSpecks()
    {
        const double tall = std::max(1.0, s);
        sheet.cells({}, {13 * s, 9 * s}, {6 + 6 * s, 5 + 3 * s}, [&](double x, double y) {
            const double n = scatter(17 * x + 31 * y + 11, 29);
            sheet.bar(x + 5 * n, y + 4 * n, std::max(1.0, (1 + 3 * n) * s), tall, n > 0.54 ? 0xD8D0BF : 0x050504,
                      ink * (0.12 + 0.22 * n));
            if (n > 0.72)
                sheet.bar(x + 2 * s, y + 2 * s, std::max(1.0, 4 * s), tall, 0xEEE7D7, 0.16 * ink);
        });
    }
};

} // namespace

void TexturePicture::paint(Sheet &sheet) const
{
    static const QHash<QString, void (Patterns::*)()> patterns{{"pinstripe", &Patterns::pinstripe},
                                                               {"brushedMetal", &Patterns::brushedMetal},
                                                               {"phosphorLines", &Patterns::phosphorLines},
                                                               {"cassetteGrooves", &Patterns::cassetteGrooves},
                                                               {"enamel", &Patterns::enamel},
                                                               {"softGloss", &Patterns::softGloss},
                                                               {"celGloss", &Patterns::celGloss},
                                                               {"neonGrain", &Patterns::neonGrain},
                                                               {"distressed", &Patterns::distressed},
                                                               {"micaNoise", &Patterns::micaNoise},
                                                               {"midnightMist", &Patterns::midnightMist},
                                                               {"graphiteDust", &Patterns::graphiteDust}};
    const auto pattern = patterns.value(m_pattern);
    if (pattern && std::isfinite(m_coarseness) && m_ink > 0) // a user's preset may hold anything
        (Patterns{sheet, std::clamp(m_coarseness, 0.25, 6.0), std::min(m_ink, 1.0)}.*pattern)();
}

} // namespace kest::qtquick
