#pragma once
#include <QString>

namespace kest::qtquick {

/// What opens when the operator asks where a media file lies: the file itself when it exists and is of a type the media
/// scan accepts, else its folder. Anything else could be a program.
QString revealLocation(const QString &mediaPath);

/// Opens that place with the desktop's own program.
void revealMedia(const QString &mediaPath);

} // namespace kest::qtquick
