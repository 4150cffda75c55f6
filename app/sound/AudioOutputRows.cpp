#include "sound/AudioOutputRows.h"

#include "base/Literals.h"
#include "platform/AudioOutputWatch.h"

#include <QVariantMap>

namespace kest::qtquick {

namespace {

QVariantMap row(const QString &id, const QString &title, const QString &detail, bool isDefault, bool connected,
                bool selected)
{
    return {{u"id"_s, id},
            {u"title"_s, title},
            {u"detail"_s, detail},
            {u"default"_s, isDefault},
            {u"connected"_s, connected},
            {u"selected"_s, selected}};
}

QVariantMap deviceRow(const QAudioDevice &device, bool isDefault, const QString &selectedId)
{
    const QString id = QString::fromUtf8(device.id());
    const QString title = device.description().isEmpty() ? u"Audio Output"_s : device.description();
    const QString detail = u"%1-%2 Hz, %3-%4 channels%5"_s.arg(device.minimumSampleRate())
                               .arg(device.maximumSampleRate())
                               .arg(device.minimumChannelCount())
                               .arg(device.maximumChannelCount())
                               .arg(isDefault ? u"; OS default"_s : QString());
    return row(id, title, detail, isDefault, true, id == selectedId);
}

} // namespace

AudioOutputRows audioOutputDeviceRows(const QString &currentId)
{
    AudioOutputRows rows{currentId.trimmed(), u"System Default"_s, {}};
    const QAudioDevice systemDefault = AudioOutputWatch::defaultOutput();
    const QString current =
        systemDefault.isNull() ? u"No default output detected"_s : u"Current: %1"_s.arg(systemDefault.description());
    rows.options.append(
        row(QString(), u"System Default"_s, current, true, !systemDefault.isNull(), rows.deviceId.isEmpty()));

    bool found = rows.deviceId.isEmpty();
    const QList<QAudioDevice> devices = AudioOutputWatch::outputs();
    for (const QAudioDevice &device : devices) {
        rows.options.append(deviceRow(device, device.id() == systemDefault.id(), rows.deviceId));
        found = found || QString::fromUtf8(device.id()) == rows.deviceId;
    }
    if (!found)
        rows.options.append(row(rows.deviceId, u"Saved output unavailable"_s,
                                u"Reconnect the device or choose System Default."_s, false, false, true));

    for (const QVariant &option : std::as_const(rows.options)) {
        const QVariantMap values = option.toMap();
        if (!values[u"selected"_s].toBool())
            continue;
        rows.deviceName = values[u"title"_s].toString();
        break;
    }
    return rows;
}

AudioOutputSelection audioOutputSelection(const QString &currentId, const QString &requestedId,
                                          const QString &deviceName)
{
    const QString id = requestedId.trimmed();
    return {id != currentId, id,
            id.isEmpty() ? u"Audio output follows System Default"_s : u"Audio output set to %1"_s.arg(deviceName)};
}

} // namespace kest::qtquick
