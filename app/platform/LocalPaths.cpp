#include "platform/LocalPaths.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace kest::qtquick {

#ifdef Q_OS_WIN
QString platformKey()
{
    return u"windows"_s;
}

bool isLocalAbsolutePath(const QString &text)
{
    const QString path = text.trimmed();
    const auto isSlash = [&path](qsizetype at) { return path.size() > at && (path[at] == u'/' || path[at] == u'\\'); };
    const auto isLetter = [](QChar c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); };
    return (isSlash(0) && isSlash(1)) || (path.size() > 2 && isLetter(path[0]) && path[1] == u':' && isSlash(2));
}
#else
QString platformKey()
{
    return u"linux"_s;
}

bool isLocalAbsolutePath(const QString &text)
{
    return text.trimmed().startsWith(u'/');
}
#endif

QString localPathFromUrlText(const QString &text)
{
    const QString trimmed = text.trimmed();
    const QUrl url(trimmed, QUrl::TolerantMode);
    return url.isValid() && url.isLocalFile() ? url.toLocalFile() : trimmed;
}

} // namespace kest::qtquick
