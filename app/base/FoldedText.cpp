#include "base/FoldedText.h"

#include "text/folded.h"

namespace kest::qtquick {

QString foldedText(const QString &text)
{
    return QString::fromStdString(text::folded(text.toStdString()));
}

} // namespace kest::qtquick
