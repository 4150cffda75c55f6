#pragma once
#include "appearance/SkinArchive.h"

#include <QUrl>
#include <QVariantMap>

namespace kest::qtquick {

/// The files of the archive or folder that was dropped, or why it is no classic skin.
SkinArchive readClassicSkin(const QUrl &url);

/// The roles of a custom theme, from a skin's bitmaps and colour files. What is missing or unreadable falls back.
QVariantMap classicSkinPalette(const SkinFiles &files);

} // namespace kest::qtquick
