#include "sound/AudioOutputRows.h"

#include "platform/AudioOutputWatch.h"

#include <QVariantMap>

namespace kest::qtquick {

namespace {

QVariantMap row(const QString &id, const QString &title, const QString &detail, bool isDefault, bool connected,
                bool selected)
{
    return {{QStringLiteral("id"), id},
            {QStringLiteral("title"), title},
            {QStringLiteral("detail"), detail},
            {QStringLiteral("default"), isDefault},
            {QStringLiteral("connected"), connected},
            {QStringLiteral("selected"), selected}};
}

QVariantMap deviceRow(const QAudioDevice &device, bool isDefault, const QString &selectedId)
{
    const QString id = QString::fromUtf8(device.id());
    const QString title = device.description().isEmpty() ? QStringLiteral("Audio Output") : device.description();
    const QString detail = QStringLiteral("%1-%2 Hz, %3-%4 channels%5")
                               .arg(device.minimumSampleRate())
                               .arg(device.maximumSampleRate())
                               .arg(device.minimumChannelCount())
                               .arg(device.maximumChannelCount())
                               .arg(isDefault ? QStringLiteral("; OS default") : QString());
    return row(id, title, detail, isDefault, true, id == selectedId);
}

} // namespace

AudioOutputRows audioOutputDeviceRows(const QString &currentId)
{
    AudioOutputRows rows{currentId.trimmed(), QStringLiteral("System Default"), {}};
    const QAudioDevice systemDefault = AudioOutputWatch::defaultOutput();
    const QString current = systemDefault.isNull() ? QStringLiteral("No default output detected")
                                                   : QStringLiteral("Current: %1").arg(systemDefault.description());
    rows.options.append(row(QString(), QStringLiteral("System Default"), current, true, !systemDefault.isNull(),
                            rows.deviceId.isEmpty()));

    bool found = rows.deviceId.isEmpty();
    const QList<QAudioDevice> devices = AudioOutputWatch::outputs();
    for (const QAudioDevice &device : devices) {
        rows.options.append(deviceRow(device, device.id() == systemDefault.id(), rows.deviceId));
        found = found || QString::fromUtf8(device.id()) == rows.deviceId;
    }
    if (!found)
        rows.options.append(row(rows.deviceId, QStringLiteral("Saved output unavailable"),
                                QStringLiteral("Reconnect the device or choose System Default."), false, false, true));

    for (const QVariant &option : std::as_const(rows.options)) {
        const QVariantMap values = option.toMap();
        if (!values[QStringLiteral("selected")].toBool())
            continue;
        rows.deviceName = values[QStringLiteral("title")].toString();
        break;
    }
    return rows;
}

AudioOutputSelection audioOutputSelection(const QString &currentId, const QString &requestedId,
                                          const QString &deviceName)
{
    const QString id = requestedId.trimmed();
    return {id != currentId, id,
            id.isEmpty() ? QStringLiteral("Audio output follows System Default")
                         : QStringLiteral("Audio output set to %1").arg(deviceName)};
}

} // namespace kest::qtquick
