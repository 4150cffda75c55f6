#pragma once
#include <QString>

namespace kest::qtquick {

/// Stored documents travel between machines. What holds on one operating system only stands under this name there.
QString platformKey();
/// True for an absolute path of this operating system; blanks around it do not count.
bool isLocalAbsolutePath(const QString &text);
/// A path from a chooser, a drop or a text field: trimmed, and the file's path where the text is a URL of a local file.
QString localPathFromUrlText(const QString &text);

} // namespace kest::qtquick
