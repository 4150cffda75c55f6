#pragma once
#include <QString>

namespace kest::qtquick {

constexpr int singerNameMaximumLength = 160;

/// Text from outside: cut to that length, without control characters but tabs and line ends, trimmed. The marks that
/// turn text go too, for they would turn what stands beside it.
QString sanitizeRemoteText(const QString &text, int maxLength);

/// The key by which singers are matched everywhere: case, surrounding blanks and control characters do not count.
QString normalizedSingerKey(const QString &name);

/// A name as it enters the rotation, with single blanks. With `titleCase` each word gets one capital, at its start,
/// unless the name was typed with a capital before every word.
QString normalizedNewSingerName(const QString &name, bool titleCase);

} // namespace kest::qtquick
