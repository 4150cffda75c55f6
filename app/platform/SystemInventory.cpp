#include "platform/SystemInventory.h"

#include "platform/SafeFiles.h"

#include <QDir>
#include <QMap>
#include <QSysInfo>
#include <QThread>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

namespace kest::qtquick {

namespace {

QString processorArchitectureName(const QString &qtName)
{
    if (qtName == u"i386")
        return QStringLiteral("x86");
    if (qtName == u"x86_64")
        return QStringLiteral("x64");
    return qtName == u"arm" || qtName == u"arm64" ? qtName : QStringLiteral("unknown");
}

QByteArray kernelText(const QString &path)
{
    return readWholeFile(path, 64 * 1024).bytes.trimmed();
}

/// The "page file" is what can be committed in all: memory and swap space.
QJsonObject memoryJson()
{
    QMap<QByteArray, quint64> bytes;
    for (const QByteArray &line : kernelText(QStringLiteral("/proc/meminfo")).split('\n')) {
        const QByteArrayList words = line.simplified().split(' '); // "MemTotal: 24576000 kB"
        bytes.insert(words.first(), words.value(1).toULongLong() * 1024);
    }
    const quint64 total = bytes.value("MemTotal:");
    const quint64 available = std::min(total, bytes.value("MemAvailable:"));
    if (total == 0)
        return {};
    return {{QStringLiteral("memoryLoadPercent"), int((total - available) * 100 / total)},
            {QStringLiteral("totalPhysicalBytes"), QString::number(total)},
            {QStringLiteral("availablePhysicalBytes"), QString::number(available)},
            {QStringLiteral("totalPageFileBytes"), QString::number(total + bytes.value("SwapTotal:"))},
            {QStringLiteral("availablePageFileBytes"), QString::number(available + bytes.value("SwapFree:"))}};
}

QString upperHexField(quint32 value, int width)
{
    return QString::number(value, 16).toUpper().rightJustified(width, u'0');
}

/// Empty for an adapter without PCI identity. Its description is the name of its driver.
QJsonObject adapterJson(const QDir &device, int index)
{
    const auto id = [&](const char *name) {
        return kernelText(device.filePath(QLatin1StringView(name))).toUInt(nullptr, 16);
    };
    const quint32 vendor = id("vendor"), model = id("device"), revision = id("revision");
    const quint32 subsystem = id("subsystem_device") << 16 | id("subsystem_vendor");
    if (vendor == 0)
        return {};
    const QString driver = QFileInfo(device.filePath(QStringLiteral("driver"))).canonicalFilePath();
    return {{QStringLiteral("index"), index},
            {QStringLiteral("description"), QFileInfo(driver).fileName()},
            {QStringLiteral("hardwareId"), QStringLiteral("PCI\\VEN_%1&DEV_%2&SUBSYS_%3&REV_%4")
                                               .arg(upperHexField(vendor, 4), upperHexField(model, 4),
                                                    upperHexField(subsystem, 8), upperHexField(revision, 2))},
            {QStringLiteral("vendorId"), qint32(vendor)},
            {QStringLiteral("deviceId"), qint32(model)},
            {QStringLiteral("subsystemId"), qint32(subsystem)},
            {QStringLiteral("revision"), qint32(revision)}};
}

} // namespace

QString systemInventoryBasis()
{
    return QStringLiteral("sysconf, /proc/meminfo, /sys/class/drm, Qt audio endpoint IDs");
}

QJsonObject systemInventoryJson()
{
    QJsonObject system{
        {QStringLiteral("nativeProcessorArchitecture"), processorArchitectureName(QSysInfo::currentCpuArchitecture())},
        {QStringLiteral("logicalProcessorCount"), QThread::idealThreadCount()},
        {QStringLiteral("memory"), memoryJson()},
        {QStringLiteral("qtProductName"), QSysInfo::prettyProductName()},
        {QStringLiteral("qtKernelVersion"), QSysInfo::kernelVersion()}};
#ifdef Q_OS_UNIX
    const int pageSize = int(::sysconf(_SC_PAGESIZE));
    system.insert(u"pageSizeBytes", pageSize);
    system.insert(u"allocationGranularityBytes", pageSize);
#endif
    return system;
}

QJsonArray gpuAdaptersJson(const QString &kernelList)
{
    QJsonArray adapters;
    const QDir list(kernelList);
    for (const QString &card : list.entryList({QStringLiteral("card*")}, QDir::Dirs)) {
        bool isAdapter = false; // "card0" is one, "card0-HDMI-A-1" one of its sockets
        const int index = card.sliced(4).toInt(&isAdapter);
        if (!isAdapter)
            continue;
        if (const QJsonObject adapter = adapterJson(list.filePath(card + QStringLiteral("/device")), index);
            !adapter.isEmpty())
            adapters.append(adapter);
    }
    return adapters;
}

} // namespace kest::qtquick
