#include "shell/UpdateRepairStartup.h"

#include "base/Literals.h"
#include "recovery/EventRecoveryDocument.h"
#include "shell/IdentityMigration.h"
#include "updates/UpdateRepair.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include <algorithm>
#include <cstdio>
#include <span>
#include <string_view>

namespace kest::qtquick {

namespace {

constexpr int repairNeeded = 2;

} // namespace

std::optional<int> runUpdateRepairInspection(int argc, char **argv)
{
    constexpr std::string_view option("--inspect-update-repair=");
    const std::span arguments(argv, std::size_t(argc));
    const auto asked =
        std::ranges::find_if(arguments, [&](std::string_view argument) { return argument.starts_with(option); });
    if (asked == arguments.end())
        return std::nullopt;
    const QString folder = QFile::decodeName(*asked + option.size());
    const QCoreApplication application(argc, argv);
    setProgramIdentity();
    const QJsonObject report = inspectUpdateRepair(folder);
    std::puts(QJsonDocument(report).toJson(QJsonDocument::Compact).constData());
    return report[u"dataVerified"].toBool() ? 0 : repairNeeded;
}

std::optional<int> runUpdateRepairGate(const std::function<void(QQuickWindow &)> &whenShown)
{
    QString message;
    if (!readUpdateRepairRecord(QFileInfo(eventRecoveryPaths().recoveryFile).absolutePath(), message))
        return std::nullopt;
    std::fprintf(stderr, "%s\n", qPrintable(message));
    QQmlApplicationEngine engine(QUrl(u"qrc:/qt/qml/KestQtQuick/qml/UpdateRepairStartup.qml"_s));
    if (auto *window = qobject_cast<QQuickWindow *>(engine.rootObjects().value(0))) {
        window->setProperty("repairMessage", message);
        whenShown(*window);
        QCoreApplication::exec();
    }
    return repairNeeded;
}

} // namespace kest::qtquick
