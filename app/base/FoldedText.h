#pragma once
#include <QString>

namespace kest::qtquick {

/// A text as every search compares it: without case and accents. See text/folded.h.
QString foldedText(const QString &text);

} // namespace kest::qtquick
