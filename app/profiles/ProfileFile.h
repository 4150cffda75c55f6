#pragma once
#include <QJsonArray>
#include <QJsonObject>
#include <QString>

#include <functional>

namespace kest::qtquick {

/// The file in which a profile travels to another computer (docs/formats/dj-profiles.md).

/// An import reads no more.
constexpr qint64 maximumProfileFileBytes = 32 * 1024 * 1024;

/// Without what belongs to this machine: media folders, password, links to shared repositories.
QJsonObject buildExportedProfile(QJsonObject profile, const QJsonObject &sharedRepositories);
/// Answers why it could not. It writes no file that could not be read again. Any thread may call.
[[nodiscard]] QString writeProfileFile(const QString &path, const QJsonObject &exportedProfile,
                                       qint64 maximumBytes = maximumProfileFileBytes);

struct ImportedProfile
{
    QJsonObject profile; ///< Built anew, with new ids, under the name that the file gives it.
    QString error;       ///< Why there is none.
};
/// Answers the first offence of a settings document, or nothing.
using SettingsValidator = std::function<QString(const QJsonObject &settings, const QString &label)>;
ImportedProfile readProfileFile(const QString &path, const SettingsValidator &validateSettings);

/// The requested name, with a number when a profile has it already.
QString uniqueImportedProfileName(const QString &requested, const QJsonArray &profiles);

} // namespace kest::qtquick
