#pragma once
#include "platform/SafeFiles.h"

#include <QJsonValue>
#include <QList>

#include <functional>

namespace kest::qtquick {

/// What becomes of a stored file that cannot be understood (docs/formats/damaged-files.md): it is kept, and the
/// operator is told. Any thread may call.

/// Gives the file another name beside the old one. The answer is the new path, empty when it could not be renamed.
QString setFileAside(const QString &path);
/// For a file of which some is used, and the rest would be lost at the next save. The answer is the path of the copy,
/// empty when there is none.
QString copyFileAside(const QString &path);
/// For a file that cannot be read now, but perhaps later: it has two names then. The answer is the second one, empty
/// where the disk knows no such thing.
QString keepUnderAnotherName(const QString &path);
/// For a file that stays where it is. It is mentioned again only when it has changed; by its name, unless the operator
/// would not know what that is.
void noteDamagedFile(const QString &path, const QString &description = {});

/// Hands the content to `understand`, and sets the file aside when that says no or the file is too large. What cannot
/// be opened is only mentioned. The answer is Read when it was understood, Missing when the place is free now.
FileContent::State readOrSetAside(const QString &path, qint64 limit,
                                  const std::function<bool(const QByteArray &)> &understand);

/// Whether everything in `found` has the type that stands at the same place in `model`, whose arrays show their
/// elements by the first. What either lacks or leaves null is not compared.
bool hasTypesOf(const QJsonValue &found, const QJsonValue &model);

struct DamagedFile
{
    QString path;
    QString keptAs; ///< The same as the path when it was left in its place.
    QString notice;
};
/// Those found since the last call.
QList<DamagedFile> takeDamagedFiles();

} // namespace kest::qtquick
