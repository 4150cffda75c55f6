#pragma once
#include <QString>

class QFileInfo;

namespace kest::qtquick {

/// Its name is that of a file which the media scan accepts.
bool hasMediaType(const QFileInfo &file);
/// It exists as well.
bool isMediaFile(const QFileInfo &file);

/// What opens when the operator asks where a media file lies: the file itself when it exists and is of a type the media
/// scan accepts, else its folder. Anything else could be a program.
QString revealLocation(const QString &mediaPath);

/// Opens that place with the desktop's own program.
void revealMedia(const QString &mediaPath);

} // namespace kest::qtquick
