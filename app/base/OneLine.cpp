#include "base/OneLine.h"

#include <algorithm>
#include <utility>

namespace kest::qtquick {

QString oneLine(QString text)
{
    const auto breaksLine = [](QChar c) {
        return c.category() == QChar::Other_Control || c == QChar::LineSeparator || c == QChar::ParagraphSeparator;
    };
    if (std::ranges::any_of(std::as_const(text), breaksLine))
        std::ranges::replace_if(text, breaksLine, QChar(u' '));
    return text;
}

} // namespace kest::qtquick
