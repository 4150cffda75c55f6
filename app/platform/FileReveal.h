#pragma once
#include <QStringList>

#include <functional>

class QFileInfo;
class QObject;

namespace kest::qtquick {

/// Its name is that of a file which the media scan accepts.
bool hasMediaType(const QFileInfo &file);
/// It exists as well.
bool isMediaFile(const QFileInfo &file);

/// What opens when the operator asks where media files lie, each once: a file itself when it exists and is of a type
/// the media scan accepts, else its folder. Anything else could be a program. Of files on a drive that does not answer,
/// the folders.
QStringList revealLocations(const QStringList &mediaPaths);

/// Opens it with the desktop's own program for it; false when the desktop has none.
bool openOnDesktop(const QString &path);

/// Has the desktop's file manager open the folders of these files with the files marked. Where there is none, the
/// desktop's own program for `revealLocations` opens. `done` hears whether anything did, later and only while `context`
/// lives.
void showInFileManager(const QStringList &files, QObject *context, std::function<void(bool opened)> done);
/// The same for a folder, or the one that it lay in. A drive that is slow to answer still has it.
void showFolderInFileManager(const QString &folder, QObject *context, std::function<void(bool opened)> done);

} // namespace kest::qtquick
