#pragma once
#include <QString>
#include <QVariantList>

namespace kest::qtquick {

/// The output devices as the operator sees them, with the present choice among them.
struct AudioOutputRows
{
    QString deviceId;
    QString deviceName;
    QVariantList options; ///< id, title, detail, default, connected, selected
};

/// "System Default" first, then every device. A chosen device that is not there keeps a row of its own.
AudioOutputRows audioOutputDeviceRows(const QString &currentId);

struct AudioOutputSelection
{
    bool changed = false;
    QString deviceId;
    QString statusText;
};

AudioOutputSelection audioOutputSelection(const QString &currentId, const QString &requestedId,
                                          const QString &deviceName);

} // namespace kest::qtquick
