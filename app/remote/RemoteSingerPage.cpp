#include "remote/RemoteSingerPage.h"

#include "base/Literals.h"

#include <QFile>

namespace kest::qtquick {

namespace {

QByteArray pageFile(const QByteArray &name)
{
    QFile file(u":/remote/"_s + QString::fromLatin1(name));
    [[maybe_unused]] const bool builtIn = file.open(QIODevice::ReadOnly);
    Q_ASSERT(builtIn);
    return file.readAll();
}

QByteArray assemblePage()
{
    QByteArray page = pageFile("page.html");
    for (const QByteArray &part : {"page.css"_ba, "common.js"_ba, "account.js"_ba, "songs.js"_ba, "login.js"_ba})
        page.replace("/* " + part + " */", pageFile(part));
    return page;
}

} // namespace

QByteArray remoteSingerPage()
{
    static const QByteArray page = assemblePage();
    return page;
}

} // namespace kest::qtquick
