#include "rotation/SingerNames.h"

#include <QStringList>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumKeyLength = 160;

bool isDroppedControl(QChar c)
{
    return (c.unicode() < 0x20 && c != u'\t' && c != u'\n' && c != u'\r') || c.unicode() == 0x7f;
}

} // namespace

QString normalizedSingerKey(const QString &name)
{
    QString key = name.left(maximumKeyLength);
    key.removeIf(isDroppedControl);
    return key.simplified().toCaseFolded();
}

QString normalizedNewSingerName(const QString &name, bool titleCase)
{
    const QString simplified = name.simplified();
    if (!titleCase)
        return simplified;
    QStringList words = simplified.toLower().split(u' ', Qt::SkipEmptyParts);
    for (QString &word : words)
        word.replace(0, 1, word.first(1).toUpper());
    return words.join(u' ');
}

} // namespace kest::qtquick
