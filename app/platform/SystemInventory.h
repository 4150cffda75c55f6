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

} // namespace kest::qtquick
