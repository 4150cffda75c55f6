#include "shell/UpdateRepairStartup.h"

#include "base/Literals.h"
#include "recovery/EventRecoveryDocument.h"
#include "updates/UpdateRepair.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QJsonDocument>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include <cstdio>

namespace kest::qtquick {

namespace {

constexpr int repairNeeded = 2;

} // namespace

void explainClosedShow(const QString &heading, const QString &message,
                       const std::function<void(QQuickWindow &)> &whenShown)
{
    std::fprintf(stderr, "%s\n", qPrintable(message));
    QQmlApplicationEngine engine(QUrl(u"qrc:/qt/qml/KestQtQuick/qml/UpdateRepairStartup.qml"_s));
    auto *window = qobject_cast<QQuickWindow *>(engine.rootObjects().value(0));
    if (!window)
        return;
    window->setProperty("heading", heading);
    window->setProperty("repairMessage", message);
    if (whenShown)
        whenShown(*window);
    QCoreApplication::exec();
}

std::optional<int> runUpdateRepairInspection(const QStringList &arguments)
{
    const QLatin1StringView option("--inspect-update-repair=");
    for (const QString &argument : arguments) {
        if (!argument.startsWith(option))
            continue;
        const QJsonObject report = inspectUpdateRepair(argument.sliced(option.size()));
        std::puts(QJsonDocument(report).toJson(QJsonDocument::Compact).constData());
        return report[u"dataVerified"].toBool() ? 0 : repairNeeded;
    }
    return std::nullopt;
}

std::optional<int> runUpdateRepairGate(const std::function<void(QQuickWindow &)> &whenShown)
{
    QString message;
    if (!readUpdateRepairRecord(QFileInfo(eventRecoveryPaths().recoveryFile).absolutePath(), message))
        return std::nullopt;
    explainClosedShow(u"Update repair needs attention"_s, message, whenShown);
    return repairNeeded;
}

} // namespace kest::qtquick
