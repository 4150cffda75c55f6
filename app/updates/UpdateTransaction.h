#pragma once
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// The record through which a start learns that an update was handed off before it (docs/formats/update-records.md).
/// One that cannot be understood is never rewritten.

QString updateTransactionFilePath(const QString &directory);
bool isTransactionVersion(const QString &text);

/// Empty when there is no usable record; the error stays empty when there is no file.
QJsonObject readUpdateTransaction(const QString &directory, QString *error = nullptr);
bool isHandoffPending(const QJsonObject &record);

bool writeUpdateTransaction(const QString &directory, QJsonObject record, QString *error = nullptr);
/// Closes a pending transaction once the build it was meant to install runs. True when nothing is pending afterwards.
bool confirmUpdateTransaction(const QString &directory, const QString &runningVersion, QString *error = nullptr);

} // namespace kest::qtquick
