#include "base/SingerNames.h"

#include "base/Literals.h"

#include <QLocale>
#include <QStringList>

#include <algorithm>

namespace kest::qtquick {

namespace {

bool isDroppedControl(QChar c)
{
    const char16_t code = c.unicode();
    const bool turnsText = (code >= 0x202a && code <= 0x202e) || (code >= 0x2066 && code <= 0x2069);
    return turnsText || (code < 0x20 && c != u'\t' && c != u'\n' && c != u'\r') || code == 0x7f;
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
    const QStringList words = typed.split(u' ', Qt::SkipEmptyParts);
    const bool isMeantSo = // "DJ Mike" and "McCoy"
        typed != typed.toUpper() && std::ranges::all_of(words, [](const QString &word) { return word[0].isUpper(); });
    if (!titleCase || isMeantSo)
        return typed;
    // Turkish and Azerbaijani have two letters "i", in both sizes. What other languages do beyond the common rules does
    // no good here: Greek capitals lose their accents, and Lithuanian gives "í" a second dot.
    const QLocale own, language = own.toUpper(u"i"_s) == u"I"_s ? QLocale::c() : own;
    QStringList mended;
    for (const QString &word : words)
        mended.append(language.toUpper(word.first(1)) + language.toLower(word.sliced(1)));
    return mended.join(u' ');
}

} // namespace kest::qtquick
