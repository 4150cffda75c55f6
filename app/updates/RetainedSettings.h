#pragma once
#include <QVariantMap>

#include <optional>

class QSettings;

namespace kest::qtquick {

/// The native settings store as one file of an update's data snapshot (docs/formats/update-records.md).

/// All of the store, proved to read back as it is.
std::optional<QByteArray> exportRetainedSettings(QSettings &store, QString *error = nullptr);
bool readRetainedSettings(const QByteArray &bytes, QVariantMap *entries, QString *error = nullptr);

} // namespace kest::qtquick
