#include "diagnostics/HardwareInventory.h"

#include <QAudioDevice>
#include <QCameraDevice>
#include <QGuiApplication>
#include <QJsonArray>
#include <QMediaDevices>
#include <QScreen>

namespace kest::qtquick {

namespace {

QJsonArray deviceNames(const QList<QAudioDevice> &devices)
{
    QJsonArray names;
    for (const QAudioDevice &device : devices)
        names.append(device.description());
    return names;
}

QJsonArray displayRows()
{
    QJsonArray rows;
    const auto screens = QGuiApplication::screens();
    for (const QScreen *screen : screens) {
        rows.append(QJsonObject{{QStringLiteral("name"), screen->name()},
                                {QStringLiteral("width"), screen->geometry().width()},
                                {QStringLiteral("height"), screen->geometry().height()},
                                {QStringLiteral("refreshRate"), screen->refreshRate()}});
    }
    return rows;
}

} // namespace

QJsonObject buildHardwareInventory()
{
    const auto outputs = QMediaDevices::audioOutputs();
    const auto inputs = QMediaDevices::audioInputs();
    const QJsonArray displays = displayRows();
    return {
        {QStringLiteral("audio"), QJsonObject{{QStringLiteral("outputCount"), outputs.size()},
                                              {QStringLiteral("inputCount"), inputs.size()},
                                              {QStringLiteral("outputs"), deviceNames(outputs)},
                                              {QStringLiteral("inputs"), deviceNames(inputs)}}},
        {QStringLiteral("video"), QJsonObject{{QStringLiteral("displayCount"), displays.size()},
                                              {QStringLiteral("videoInputCount"), QMediaDevices::videoInputs().size()},
                                              {QStringLiteral("displays"), displays}}},
    };
}

} // namespace kest::qtquick
