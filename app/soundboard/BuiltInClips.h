#pragma once
#include <QString>

namespace kest::qtquick {

/// The clips compiled into the program lie below ":/soundboard/". Players and the event want files, so this answers the
/// path of a copy in the clip cache, made when it is missing; empty when there can be none. Any thread may call.
QString cacheSoundboardClipCopy(const QString &path);

bool isBuiltInClip(const QString &path);
/// The resource path for the copy of a built-in clip, which holds on any machine; any other path as it is.
QString originalClipPath(const QString &path);

} // namespace kest::qtquick
