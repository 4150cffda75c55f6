#include "diagnostics/HardwareInventory.h"

#include "base/Literals.h"
#include "diagnostics/Displays.h"
#include "platform/AudioInputWatch.h"
#include "platform/AudioOutputWatch.h"
#include "platform/LocalPaths.h"
#include "platform/SystemInventory.h"
#include "recording/RecordingCapabilities.h"

#include <QCameraDevice>
#include <QGuiApplication>
#include <QMediaFormat>
#include <QScreen>

namespace kest::qtquick {

namespace {

QJsonArray audioEndpointsJson(const QList<QAudioDevice> &endpoints, const QAudioDevice &standard)
{
    QJsonArray rows;
    for (const QAudioDevice &endpoint : endpoints)
        rows.append(QJsonObject{{u"id"_s, QString::fromUtf8(endpoint.id())},
                                {u"name"_s, endpoint.description()},
                                {u"default"_s, endpoint.id() == standard.id()},
                                {u"minimumSampleRate"_s, endpoint.minimumSampleRate()},
                                {u"maximumSampleRate"_s, endpoint.maximumSampleRate()},
                                {u"minimumChannelCount"_s, endpoint.minimumChannelCount()},
                                {u"maximumChannelCount"_s, endpoint.maximumChannelCount()}});
    return rows;
}

template <typename Format>
QJsonArray shortNames(const QList<Format> &formats, QString (*nameOf)(Format))
{
    QJsonArray names;
    for (const Format format : formats)
        names.append(nameOf(format));
    return names;
}

QJsonObject audioJson()
{
    const QAudioDevice defaultOutput = AudioOutputWatch::defaultOutput();
    const QAudioDevice defaultInput = AudioInputWatch::defaultInput();
    const QJsonArray outputs = audioEndpointsJson(AudioOutputWatch::outputs(), defaultOutput);
    const QJsonArray inputs = audioEndpointsJson(AudioInputWatch::inputs(), defaultInput);
    return {{u"outputCount"_s, outputs.size()},
            {u"inputCount"_s, inputs.size()},
            {u"defaultOutput"_s, defaultOutput.description()},
            {u"defaultInput"_s, defaultInput.description()},
            {u"outputs"_s, outputs},
            {u"inputs"_s, inputs},
            {u"decodedSinkFormat"_s, u"PCM float32"_s},
            {u"recording"_s, recordingCapabilities()},
            {u"inputContainerFormats"_s, QJsonArray{"CDG+MP3", "MP3", "AAC-in-MP4", "MP4", "FFmpeg-supported media"}},
            {u"decodeAudioCodecs"_s,
             shortNames(QMediaFormat().supportedAudioCodecs(QMediaFormat::Decode), QMediaFormat::audioCodecName)}};
}

QJsonObject rectJson(const QRect &area)
{
    return {{u"x"_s, area.x()}, {u"y"_s, area.y()}, {u"width"_s, area.width()}, {u"height"_s, area.height()}};
}

QJsonArray displaysJson(const DisplayInfoList &displays)
{
    QJsonArray rows;
    for (const DisplayInfo &display : displays) {
        QJsonObject row = rectJson(display.geometry);
        row.insert(u"index", display.index);
        row.insert(u"name", display.name);
        row.insert(u"primary", display.primary);
        row.insert(u"geometry", rectJson(display.geometry));
        row.insert(u"availableGeometry", rectJson(display.availableGeometry));
        row.insert(u"availableX", display.availableGeometry.x());
        row.insert(u"availableY", display.availableGeometry.y());
        row.insert(u"availableWidth", display.availableGeometry.width());
        row.insert(u"availableHeight", display.availableGeometry.height());
        rows.append(row);
    }
    return rows;
}

QJsonObject videoJson()
{
    const QJsonArray displays = displaysJson(listDisplays());
    QJsonArray cameras;
    for (const QCameraDevice &camera : QMediaDevices::videoInputs())
        cameras.append(QJsonObject{{u"id"_s, QString::fromUtf8(camera.id())}, {u"name"_s, camera.description()}});
    return {{u"displayCount"_s, displays.size()},
            {u"videoInputCount"_s, cameras.size()},
            {u"displays"_s, displays},
            {u"inputs"_s, cameras},
            {u"decodeFileFormats"_s,
             shortNames(QMediaFormat().supportedFileFormats(QMediaFormat::Decode), QMediaFormat::fileFormatName)},
            {u"decodeVideoCodecs"_s,
             shortNames(QMediaFormat().supportedVideoCodecs(QMediaFormat::Decode), QMediaFormat::videoCodecName)}};
}

/// A kind of device, and what support can do with the identity of one.
struct SignalKind
{
    const char *category, *mitigationType, *mitigationNote;
};

constexpr SignalKind displaySignal{
    "display", "display-topology-or-fullscreen",
    "Use monitor path/category to target audience-window placement, fullscreen, refresh-rate, or hot-plug fixes."};
constexpr SignalKind audioOutputSignal{"audio-output", "audio-route-or-driver",
                                       "Use endpoint identity and category to target WASAPI/Qt route selection, "
                                       "sample-format fallback, or user-facing device guidance."};
constexpr SignalKind audioInputSignal{"audio-input", "audio-route-or-driver",
                                      "Use endpoint identity and category to target recording capability guidance "
                                      "without opening capture devices from diagnostics."};
constexpr SignalKind gpuSignal{"gpu", "gpu-driver-or-renderer",
                               "Use vendor/device IDs to target graphics driver workarounds, renderer fallbacks, or "
                               "Windows-specific app patches."};
constexpr SignalKind softwareGpuSignal{
    "gpu", "graphics-backend",
    "Software adapter detected; prefer renderer fallback and avoid hardware-acceleration-specific fixes."};

QJsonObject deviceSignalJson(const SignalKind &kind, const QJsonValue &hardwareId, const QJsonValue &label)
{
    return {{u"category"_s, kind.category},
            {u"hardwareId"_s, hardwareId},
            {u"label"_s, label},
            {u"mitigationType"_s, kind.mitigationType},
            {u"mitigationNote"_s, kind.mitigationNote}};
}

void appendAudioEndpointSignals(QJsonArray &deviceSignals, const QJsonArray &endpoints, const SignalKind &kind)
{
    for (const QJsonValue endpoint : endpoints) {
        if (!endpoint[u"id"].toString().isEmpty())
            deviceSignals.append(deviceSignalJson(kind, endpoint[u"id"], endpoint[u"name"]));
    }
}

QJsonArray displaySignals(const QJsonArray &paths)
{
    QJsonArray deviceSignals;
    for (const QJsonValue path : paths) {
        if (const QJsonValue device = path[u"monitorDevicePath"]; !device.toString().isEmpty())
            deviceSignals.append(deviceSignalJson(displaySignal, device, path[u"monitorFriendlyName"]));
    }
    return deviceSignals;
}

QList<ScreenMode> screenModes()
{
    QList<ScreenMode> modes;
    for (const QScreen *screen : QGuiApplication::screens()) {
        modes.append({screen->name(), screen->model(),
                      screen->angleBetween(screen->nativeOrientation(), screen->orientation()), screen->refreshRate()});
    }
    return modes;
}

QJsonObject platformJson(const QJsonObject &audio)
{
    const QJsonArray paths = activeDisplayPathsJson(screenModes());
    QJsonArray deviceSignals = displaySignals(paths);
    appendAudioEndpointSignals(deviceSignals, audio[u"outputs"].toArray(), audioOutputSignal);
    appendAudioEndpointSignals(deviceSignals, audio[u"inputs"].toArray(), audioInputSignal);
    const QJsonArray adapters = gpuAdaptersJson();
    for (const QJsonValue adapter : adapters) {
        const SignalKind &kind = adapter[u"software"].toBool() ? softwareGpuSignal : gpuSignal;
        QJsonObject signal = deviceSignalJson(kind, adapter[u"hardwareId"], adapter[u"description"]);
        signal.insert(u"vendorId", adapter[u"vendorId"]);
        signal.insert(u"deviceId", adapter[u"deviceId"]);
        deviceSignals.append(signal);
    }
    return {{u"apiBasis"_s, systemInventoryBasis()},
            {u"system"_s, systemInventoryJson()},
            {u"activeDisplayPaths"_s, paths},
            {u"gpuAdapters"_s, adapters},
            {u"deviceSignals"_s, deviceSignals}};
}

} // namespace

QJsonObject buildHardwareInventory()
{
    const QJsonObject audio = audioJson();
    return {{u"audio"_s, audio}, {u"video"_s, videoJson()}, {platformKey(), platformJson(audio)}};
}

} // namespace kest::qtquick
