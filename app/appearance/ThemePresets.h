#pragma once
#include <QJsonObject>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The theme presets: the built-in ones and those from the "themes" folders of the user. Read once; files that cannot
/// be used are passed over.
const QJsonObject &themePresetCollection();
/// The ids as the choosers show them: built-in ones in their order, the user's by name, "custom" last.
const QStringList &themePresetIds();
/// A preset's document; that of "default" for an id without one.
const QVariantMap &themeDefinition(const QString &preset);
/// The fourteen colour roles of a preset's own skin.
QVariantMap defaultSkinPalette(const QString &preset);
const QStringList &paletteRoles();

} // namespace kest::qtquick
