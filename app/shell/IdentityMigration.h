#pragma once
#include <QString>

namespace kest::qtquick {

/// The names under which Qt keeps this program's settings and data: the maker's, and with them the program's own.
void setMakerIdentity();
void setProgramIdentity();

/// The program once carried another maker's name. This brings settings and data of that time over, once for each user,
/// before anything reads a setting. Isolated runs touch neither. False with a sentence in error when it failed; the
/// next start then tries again.
bool migrateSettingsIdentity(const QString &legacyDomain, bool isolated, QString &error);

/// The command --migrate-tallow-identity: seals the profiles' passwords under the present name. The exit code.
int migrateProfileSecurity();

} // namespace kest::qtquick
