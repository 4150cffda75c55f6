#include "audience/AudienceRules.h"

#include "base/Literals.h"
#include "kest_core.h"

namespace kest::qtquick {

namespace {

QVariantList eachCard(int (*value)(uint64_t index))
{
    QVariantList values;
    for (int card = 0; card < kest_audience_text_field_count(); ++card)
        values.append(value(uint64_t(card)));
    return values;
}

bool holds(const QVariantList &list, int index)
{
    return index >= 0 && index < list.size();
}

} // namespace

const QStringList &defaultMarqueeTexts()
{
    static const QStringList texts{u"Welcome"_s, u"Karaoke Night"_s, u"Get ready for the next singer"_s, QString(),
                                   QString()};
    return texts;
}

QVariantList defaultTextFieldFontSizes()
{
    return eachCard(kest_audience_text_field_default_font_size);
}

QVariantList defaultTextFieldXPositions()
{
    return eachCard(kest_audience_text_field_default_x);
}

QVariantList defaultTextFieldYPositions()
{
    return eachCard(kest_audience_text_field_default_y);
}

QString normalizeMarqueeText(const QString &text)
{
    return text.left(kest_core_max_marquee_text_length()).trimmed();
}

double clampAudienceTextFieldFontSize(int index, double size)
{
    return kest_settings_clamp_audience_font_size(size, kest_audience_text_field_default_font_size(uint64_t(index)));
}

int clampAudienceTextFieldX(int index, double x)
{
    return kest_settings_clamp_audience_position(x, kest_audience_text_field_default_x(uint64_t(index)));
}

int clampAudienceTextFieldY(int index, double y)
{
    return kest_settings_clamp_audience_position(y, kest_audience_text_field_default_y(uint64_t(index)));
}

bool setTextFieldFontSizeAt(QVariantList &sizes, int index, double size)
{
    if (!holds(sizes, index))
        return false;
    sizes[index] = clampAudienceTextFieldFontSize(index, size);
    return true;
}

bool setTextFieldPositionAt(QVariantList &xs, QVariantList &ys, int index, double x, double y)
{
    if (!holds(xs, index) || !holds(ys, index))
        return false;
    const int newX = clampAudienceTextFieldX(index, x), newY = clampAudienceTextFieldY(index, y);
    if (xs[index].toInt() == newX && ys[index].toInt() == newY)
        return false;
    xs[index] = newX;
    ys[index] = newY;
    return true;
}

bool resetTextFieldPositionAt(QVariantList &xs, QVariantList &ys, int index)
{
    if (!holds(xs, index) || !holds(ys, index))
        return false;
    xs[index] = kest_audience_text_field_default_x(uint64_t(index));
    ys[index] = kest_audience_text_field_default_y(uint64_t(index));
    return true;
}

} // namespace kest::qtquick
