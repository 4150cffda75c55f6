#include "shell/StartupSplash.h"

#include "base/Literals.h"
#include "base/Version.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

StartupSplash::StartupSplash()
{
    m_engine.load(QUrl(u"qrc:/qt/qml/KestQtQuick/qml/StartupSplash.qml"_s));
    if (!window())
        return;
    window()->setProperty("appVersion", appVersion());
    window()->setProperty("appReleaseDate", appReleaseDate());
}

QObject *StartupSplash::window() const
{
    const auto roots = m_engine.rootObjects();
    return roots.isEmpty() ? nullptr : roots.first();
}

void StartupSplash::show(const QString &stage, double progress)
{
    if (!window())
        return;
    window()->setProperty("stage", stage);
    window()->setProperty("progress", progress);
    QCoreApplication::processEvents(QEventLoop::AllEvents, 50);
}

void StartupSplash::setAnimationMode(const QString &mode)
{
    if (window())
        window()->setProperty("animationMode", mode);
}

void StartupSplash::finish()
{
    if (!window())
        return;
    QMetaObject::invokeMethod(window(), "finishSplash");
    QEventLoop loop;
    QTimer::singleShot(std::max(1, window()->property("finishMilliseconds").toInt()), &loop, &QEventLoop::quit);
    loop.exec();
}

} // namespace kest::qtquick
