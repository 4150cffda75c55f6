#include "selftest/RepairGateCheck.h"

#include "base/Literals.h"
#include "platform/DataLocations.h"

#include <QCoreApplication>
#include <QJsonDocument>
#include <QJsonObject>
#include <QQuickWindow>
#include <QTimer>

#include <cstdio>

namespace kest::qtquick {

namespace {

void reportRepairBlockedStartup(QQuickWindow &window, const QString &picturePath)
{
    const bool saved = window.grabWindow().save(picturePath);
    const QJsonObject status{{u"repairBlockedStartup"_s, true},
                             {u"windowVisible"_s, window.isVisible() && window.isExposed()},
                             {u"screenshotSaved"_s, saved}};
    std::puts(QJsonDocument(status).toJson(QJsonDocument::Compact).constData());
    QCoreApplication::exit(2);
}

} // namespace

void startRepairGateCheck(QQuickWindow &window)
{
    const QString picturePath = qEnvironmentVariable("KEST_UPDATE_REPAIR_SMOKE_PATH").trimmed();
    if (!picturePath.isEmpty() && !isolatedDataRoot().isEmpty())
        QTimer::singleShot(350ms, &window, [&window, picturePath] { reportRepairBlockedStartup(window, picturePath); });
}

} // namespace kest::qtquick
