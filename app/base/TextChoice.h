#pragma once
#include <QString>

namespace kest::qtquick {

/// The text, or the other one when it is empty.
inline QString orElse(const QString &text, const QString &other)
{
    return text.isEmpty() ? other : text;
}

} // namespace kest::qtquick
