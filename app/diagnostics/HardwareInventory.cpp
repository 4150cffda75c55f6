#include "diagnostics/HardwareInventory.h"

#include "diagnostics/Displays.h"
#include "platform/AudioOutputWatch.h"
#include "platform/LocalPaths.h"
#include "platform/SystemInventory.h"

#include <QCameraDevice>
#include <QMediaFormat>

namespace kest::qtquick {

namespace {

QJsonArray audioEndpointsJson(const QList<QAudioDevice> &endpoints, const QAudioDevice &standard)
{
    QJsonArray rows;
    for (const QAudioDevice &endpoint : endpoints)
        rows.append(QJsonObject{{QStringLiteral("id"), QString::fromUtf8(endpoint.id())},
                                {QStringLiteral("name"), endpoint.description()},
                                {QStringLiteral("default"), endpoint.id() == standard.id()},
                                {QStringLiteral("minimumSampleRate"), endpoint.minimumSampleRate()},
                                {QStringLiteral("maximumSampleRate"), endpoint.maximumSampleRate()},
                                {QStringLiteral("minimumChannelCount"), endpoint.minimumChannelCount()},
                                {QStringLiteral("maximumChannelCount"), endpoint.maximumChannelCount()}});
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
    const QAudioDevice defaultInput = QMediaDevices::defaultAudioInput();
    const QJsonArray outputs = audioEndpointsJson(AudioOutputWatch::outputs(), defaultOutput);
    const QJsonArray inputs = audioEndpointsJson(QMediaDevices::audioInputs(), defaultInput);
    return {{QStringLiteral("outputCount"), outputs.size()},
            {QStringLiteral("inputCount"), inputs.size()},
            {QStringLiteral("defaultOutput"), defaultOutput.description()},
            {QStringLiteral("defaultInput"), defaultInput.description()},
            {QStringLiteral("outputs"), outputs},
            {QStringLiteral("inputs"), inputs},
            {QStringLiteral("decodedSinkFormat"), QStringLiteral("PCM float32")},
            {QStringLiteral("recording"), QJsonObject()}, // the program has no recorder to describe
            {QStringLiteral("inputContainerFormats"),
             QJsonArray{"CDG+MP3", "MP3", "AAC-in-MP4", "MP4", "FFmpeg-supported media"}},
            {QStringLiteral("decodeAudioCodecs"),
             shortNames(QMediaFormat().supportedAudioCodecs(QMediaFormat::Decode), QMediaFormat::audioCodecName)}};
}

QJsonObject rectJson(const QRect &area)
{
    return {{QStringLiteral("x"), area.x()},
            {QStringLiteral("y"), area.y()},
            {QStringLiteral("width"), area.width()},
            {QStringLiteral("height"), area.height()}};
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
        cameras.append(QJsonObject{{QStringLiteral("id"), QString::fromUtf8(camera.id())},
                                   {QStringLiteral("name"), camera.description()}});
    return {{QStringLiteral("displayCount"), displays.size()},
            {QStringLiteral("videoInputCount"), cameras.size()},
            {QStringLiteral("displays"), displays},
            {QStringLiteral("inputs"), cameras},
            {QStringLiteral("decodeFileFormats"),
             shortNames(QMediaFormat().supportedFileFormats(QMediaFormat::Decode), QMediaFormat::fileFormatName)},
            {QStringLiteral("decodeVideoCodecs"),
             shortNames(QMediaFormat().supportedVideoCodecs(QMediaFormat::Decode), QMediaFormat::videoCodecName)}};
}

/// A kind of device, and what support can do with the identity of one.
struct SignalKind
{
    const char *category, *mitigationType, *mitigationNote;
};

constexpr SignalKind audioOutputSignal{"audio-output", "audio-route-or-driver",
                                       "Use endpoint identity and category to target WASAPI/Qt route selection, "
                                       "sample-format fallback, or user-facing device guidance."};
constexpr SignalKind audioInputSignal{"audio-input", "audio-route-or-driver",
                                      "Use endpoint identity and category to target recording capability guidance "
                                      "without opening capture devices from diagnostics."};
constexpr SignalKind gpuSignal{"gpu", "gpu-driver-or-renderer",
                               "Use vendor/device IDs to target graphics driver workarounds, renderer fallbacks, or "
                               "Windows-specific app patches."};

QJsonObject deviceSignalJson(const SignalKind &kind, const QJsonValue &hardwareId, const QJsonValue &label)
{
    return {{QStringLiteral("category"), kind.category},
            {QStringLiteral("hardwareId"), hardwareId},
            {QStringLiteral("label"), label},
            {QStringLiteral("mitigationType"), kind.mitigationType},
            {QStringLiteral("mitigationNote"), kind.mitigationNote}};
}

void appendAudioEndpointSignals(QJsonArray &deviceSignals, const QJsonArray &endpoints, const SignalKind &kind)
{
    for (const QJsonValue endpoint : endpoints) {
        if (!endpoint[u"id"].toString().isEmpty())
            deviceSignals.append(deviceSignalJson(kind, endpoint[u"id"], endpoint[u"name"]));
    }
}

QJsonObject platformJson(const QJsonObject &audio)
{
    QJsonArray deviceSignals;
    appendAudioEndpointSignals(deviceSignals, audio[u"outputs"].toArray(), audioOutputSignal);
    appendAudioEndpointSignals(deviceSignals, audio[u"inputs"].toArray(), audioInputSignal);
    const QJsonArray adapters = gpuAdaptersJson();
    for (const QJsonValue adapter : adapters) {
        QJsonObject signal = deviceSignalJson(gpuSignal, adapter[u"hardwareId"], adapter[u"description"]);
        signal.insert(u"vendorId", adapter[u"vendorId"]);
        signal.insert(u"deviceId", adapter[u"deviceId"]);
        deviceSignals.append(signal);
    }
    return {{QStringLiteral("apiBasis"), systemInventoryBasis()},
            {QStringLiteral("system"), systemInventoryJson()},
            {QStringLiteral("gpuAdapters"), adapters},
            {QStringLiteral("deviceSignals"), deviceSignals}};
}

} // namespace

QJsonObject buildHardwareInventory()
{
    const QJsonObject audio = audioJson();
    return {
        {QStringLiteral("audio"), audio}, {QStringLiteral("video"), videoJson()}, {platformKey(), platformJson(audio)}};
}

} // namespace kest::qtquick
