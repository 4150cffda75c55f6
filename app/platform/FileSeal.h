#pragma once
#include <QByteArray>
#include <QString>

class QFileDevice;

namespace kest::qtquick {

/// What a file of the program held when it was written, kept beside its content: one flipped byte still reads like
/// text. File systems that keep no such marks tell nothing.

void sealFile(const QFileDevice &file, const QByteArray &bytes);
/// For a file that something else has just written.
void sealFile(const QString &path);
/// Whether it holds something else now.
bool isSealBroken(const QString &path, const QByteArray &bytes);

} // namespace kest::qtquick
