#include "base/SingerNames.h"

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
    const QString typed = name.simplified();
    QString mended = typed.toLower();
    if (!titleCase || (typed != mended && typed != typed.toUpper())) // "DJ Mike" and "McCoy" are meant so
        return typed;
    bool startsWord = true;
    for (QChar &c : mended) {
        if (startsWord)
            c = c.toUpper();
        startsWord = c == u' ' || c == u'-';
    }
    return mended;
}

} // namespace kest::qtquick
