#include "base/SingerNames.h"

#include <QStringList>

namespace kest::qtquick {

namespace {

bool isDroppedControl(QChar c)
{
    return (c.unicode() < 0x20 && c != u'\t' && c != u'\n' && c != u'\r') || c.unicode() == 0x7f;
}

} // namespace

QString sanitizeRemoteText(const QString &text, int maxLength)
{
    QString kept = text.left(maxLength);
    kept.removeIf(isDroppedControl);
    return std::move(kept).trimmed();
}

QString normalizedSingerKey(const QString &name)
{
    return sanitizeRemoteText(name, singerNameMaximumLength).simplified().toCaseFolded();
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
