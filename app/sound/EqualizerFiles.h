#pragma once
#include <QString>
#include <QVariant>

#include <optional>

namespace kest::qtquick {

/// The files that keep equalizer settings: one a singer, one for singers without their own, one a Music track.

QString singerDefaultEqualizerPath();
QString singerEqualizerPath(int singerId, const QString &singerName);
/// Under whatever id; empty when there is none, or when the file's name may be another singer's.
QString newestSingerEqualizerPath(const QString &singerName);
QString fillerEqualizerPresetPath(const QString &trackPath);

/// Nothing when the file is missing or is no equalizer setting; such a one is set aside.
std::optional<QVariantList> loadEqualizerGainsFile(const QString &path);
bool saveEqualizerPresetFile(const QString &path, const QVariantList &gains, const QString &kind);

} // namespace kest::qtquick
