#pragma once
#include <QJsonArray>
#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace kest::qtquick {

/// What the operating system knows of the machine and Qt does not. What cannot be read is left out.

/// Where the answers below come from.
QString systemInventoryBasis();
/// Processor, memory and kernel.
QJsonObject systemInventoryJson();
/// The graphics adapters on the PCI bus, as the kernel lists them in the given folder.
QJsonArray gpuAdaptersJson(const QString &kernelList = u"/sys/class/drm"_s);

/// What the toolkit knows of a screen and the kernel's list does not.
struct ScreenMode
{
    QString name;  ///< Of its socket, as the desktop spells it.
    QString model; ///< Of the monitor.
    int degrees = 0;
    double refreshRate = 0;
};
/// The sockets of the same list that have a monitor; one status object when the list cannot be read.
QJsonArray activeDisplayPathsJson(const QList<ScreenMode> &screens, const QString &kernelList = u"/sys/class/drm"_s);

} // namespace kest::qtquick
