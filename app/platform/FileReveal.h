#pragma once
#include <QString>

class QFileInfo;

namespace kest::qtquick {

/// It exists and is of a type that the media scan accepts.
bool isMediaFile(const QFileInfo &file);

/// What opens when the operator asks where a media file lies: the file itself when it exists and is of a type the media
/// scan accepts, else its folder. Anything else could be a program.
QString revealLocation(const QString &mediaPath);

/// Opens that place with the desktop's own program.
void revealMedia(const QString &mediaPath);

} // namespace kest::qtquick
