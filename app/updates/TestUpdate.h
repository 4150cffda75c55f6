#pragma once
#include <QString>

namespace kest::qtquick {

/// A package of nothing but numbers. It proves the whole way from the publisher's key to a file in its place.
inline constexpr QLatin1StringView testPackageType("kest-test-numbers");

/// Copies a verified package of that type below the test root and writes its receipt.
[[nodiscard]] bool installTestUpdate(const QString &downloadedPath, const QString &testRoot, const QString &version,
                                     const QString &sha256, QString *installedPath = nullptr, QString *error = nullptr);

} // namespace kest::qtquick
