#pragma once
#include <QMap>
#include <QString>

namespace kest::qtquick {

/// The copy of the user's data that is kept across an update (docs/formats/update-records.md).

inline constexpr QLatin1StringView snapshotReceiptName("receipt.json");
inline constexpr QLatin1StringView snapshotLocationsName("source-locations.json");
/// The limit of each of these two files.
inline constexpr qint64 maximumSnapshotRecordBytes = 16384;

/// The files of a snapshot, by name.
using SnapshotComponents = QMap<QString, QByteArray>;

/// Makes a new private folder below the data root and answers its path. A failure answers nothing and leaves nothing.
QString createUpdateDataSnapshot(const QString &dataRoot, const QString &installedVersion,
                                 const SnapshotComponents &components, QString *error = nullptr);

/// True when the folder holds its receipt and, byte for byte, what the receipt names; nothing else.
bool verifyUpdateDataSnapshot(const QString &folder, const QString &installedVersion, QString *error = nullptr);

} // namespace kest::qtquick
