#include "platform/SystemInventory.h"

#include "platform/SafeFiles.h"

#include <QDir>
#include <QMap>
#include <QSysInfo>
#include <QThread>

#include <filesystem>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

using namespace Qt::StringLiterals;

namespace kest::qtquick {

namespace {

QString processorArchitectureName(const QString &qtName)
{
    if (qtName == u"i386")
        return u"x86"_s;
    if (qtName == u"x86_64")
        return u"x64"_s;
    return qtName == u"arm" || qtName == u"arm64" ? qtName : u"unknown"_s;
}

QByteArray kernelText(const QString &path)
{
    return readWholeFile(path, 64 * 1024).bytes.trimmed();
}

/// The "page file" is what can be committed in all: memory and swap space.
QJsonObject memoryJson()
{
    QMap<QByteArray, quint64> bytes;
    for (const QByteArray &line : kernelText(u"/proc/meminfo"_s).split('\n')) {
        const QByteArrayList words = line.simplified().split(' '); // "MemTotal: 24576000 kB"
        bytes.insert(words.first(), words.value(1).toULongLong() * 1024);
    }
    const quint64 total = bytes.value("MemTotal:");
    const quint64 available = std::min(total, bytes.value("MemAvailable:"));
    if (total == 0)
        return {};
    return {{u"memoryLoadPercent"_s, int((total - available) * 100 / total)},
            {u"totalPhysicalBytes"_s, QString::number(total)},
            {u"availablePhysicalBytes"_s, QString::number(available)},
            {u"totalPageFileBytes"_s, QString::number(total + bytes.value("SwapTotal:"))},
            {u"availablePageFileBytes"_s, QString::number(available + bytes.value("SwapFree:"))}};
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
    const auto bytes = [&](const char *name) {
        return QString::number(kernelText(device.filePath(QLatin1StringView(name))).toULongLong());
    };
    // Without a render node the adapter only shows what the processor has drawn.
    const bool renders = !QDir(device.filePath(u"drm"_s)).entryList({u"renderD*"_s}, QDir::Dirs).isEmpty();
    const QString driver = QFileInfo(device.filePath(u"driver"_s)).canonicalFilePath();
    return {{u"index"_s, index},
            {u"description"_s, QFileInfo(driver).fileName()},
            {u"hardwareId"_s,
             u"PCI\\VEN_%1&DEV_%2&SUBSYS_%3&REV_%4"_s.arg(upperHexField(vendor, 4), upperHexField(model, 4),
                                                          upperHexField(subsystem, 8), upperHexField(revision, 2))},
            {u"vendorId"_s, qint32(vendor)},
            {u"deviceId"_s, qint32(model)},
            {u"subsystemId"_s, qint32(subsystem)},
            {u"revision"_s, qint32(revision)},
            {u"dedicatedVideoMemoryBytes"_s, bytes("mem_info_vram_total")},
            {u"dedicatedSystemMemoryBytes"_s, u"0"_s},
            {u"sharedSystemMemoryBytes"_s, bytes("mem_info_gtt_total")},
            {u"software"_s, !renders}};
}

/// One of the four descriptors of an EDID block may hold the name, ended by a line break unless it fills its place.
QString monitorName(const QByteArray &edid)
{
    constexpr qsizetype firstDescriptor = 54, descriptorSize = 18, blockSize = 128;
    const QByteArray nameTag = QByteArray::fromHex("000000fc00");
    for (qsizetype at = firstDescriptor; at + descriptorSize <= std::min(blockSize, edid.size());
         at += descriptorSize) {
        if (const QByteArray descriptor = edid.sliced(at, descriptorSize); descriptor.startsWith(nameTag))
            return QString::fromLatin1(descriptor.sliced(nameTag.size())).section(u'\n', 0, 0).trimmed();
    }
    return {};
}

/// X11 calls the kernel's "HDMI-A-1" "HDMI-1".
std::optional<ScreenMode> screenAt(const QList<ScreenMode> &screens, const QString &socket, const QString &monitor)
{
    auto found = std::ranges::find_if(screens, [&](const ScreenMode &screen) {
        return screen.name == socket || screen.name == QString(socket).replace(u"-A-"_s, u"-"_s);
    });
    if (found == screens.end() && !monitor.isEmpty())
        found = std::ranges::find(screens, monitor, &ScreenMode::model);
    return found == screens.end() ? std::nullopt : std::optional(*found);
}

QJsonObject displayPathJson(const QDir &socket, int index, const QList<ScreenMode> &screens)
{
    constexpr int millihertz = 1000;
    const QString name = socket.dirName().section(u'-', 1);
    const QString monitor = monitorName(readWholeFile(socket.filePath(u"edid"_s), 64 * 1024).bytes);
    const std::optional<ScreenMode> screen = screenAt(screens, name, monitor);
    return {{u"index"_s, index},
            {u"active"_s, kernelText(socket.filePath(u"enabled"_s)) == "enabled"},
            {u"sourceName"_s, name},
            {u"monitorFriendlyName"_s, monitor},
            {u"monitorDevicePath"_s, socket.path()},
            {u"outputTechnology"_s, 0},
            {u"rotation"_s, screen ? screen->degrees / 90 + 1 : 0},
            {u"scaling"_s, 0},
            {u"refreshRateNumerator"_s, screen ? qRound(screen->refreshRate * millihertz) : 0},
            {u"refreshRateDenominator"_s, screen ? millihertz : 0}};
}

} // namespace

QString systemInventoryBasis()
{
    return u"sysconf, /proc/meminfo, /sys/class/drm, Qt audio endpoint IDs"_s;
}

QJsonObject systemInventoryJson()
{
    QJsonObject system{
        {u"nativeProcessorArchitecture"_s, processorArchitectureName(QSysInfo::currentCpuArchitecture())},
        {u"logicalProcessorCount"_s, QThread::idealThreadCount()},
        {u"memory"_s, memoryJson()},
        {u"qtProductName"_s, QSysInfo::prettyProductName()},
        {u"qtKernelVersion"_s, QSysInfo::kernelVersion()}};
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
    for (const QString &card : list.entryList({u"card*"_s}, QDir::Dirs)) {
        bool isAdapter = false; // "card0" is one, "card0-HDMI-A-1" one of its sockets
        const int index = card.sliced(4).toInt(&isAdapter);
        if (!isAdapter)
            continue;
        if (const QJsonObject adapter = adapterJson(list.filePath(card + u"/device"_s), index); !adapter.isEmpty())
            adapters.append(adapter);
    }
    return adapters;
}

QJsonArray activeDisplayPathsJson(const QList<ScreenMode> &screens, const QString &kernelList)
{
    const QDir list(kernelList);
    std::error_code failure; // QDir takes a folder that it cannot read for an empty one.
    const std::filesystem::directory_iterator opened(list.filesystemPath(), failure);
    if (failure)
        return {QJsonObject{{u"status"_s, u"unavailable"_s}, {u"win32Error"_s, failure.value()}}};
    QJsonArray paths;
    for (const QString &name : list.entryList({u"card*-*"_s}, QDir::Dirs)) {
        const QDir socket(list.filePath(name));
        if (kernelText(socket.filePath(u"status"_s)) == "connected")
            paths.append(displayPathJson(socket, int(paths.size()), screens));
    }
    return paths;
}

} // namespace kest::qtquick
