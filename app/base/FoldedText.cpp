#include "base/FoldedText.h"

#include "text/folded.h"

#include <algorithm>

namespace kest::qtquick {

QString foldedText(const QString &text)
{
    const auto isAscii = [](QChar character) { return character.unicode() < 0x80; };
    if (std::ranges::all_of(text, isAscii)) // a search reads thousands of these for every key
        return text.toLower();
    return QString::fromStdString(text::folded(text.toStdString()));
}

} // namespace kest::qtquick
