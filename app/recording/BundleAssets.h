#pragma once
#include <QJsonObject>
#include <QList>
#include <QString>

#include <atomic>

namespace kest::qtquick {

/// The files of the sung song that a bundle keeps copies of. Both functions wait for the song's drive: worker threads.

inline constexpr QLatin1StringView originalMediaFolder("original-media");

struct BundleAsset
{
    QString key;
    QString role;
    QString sourcePath;
    QString fileName; ///< Of the copy; no other asset of the song has it, in any letter case.
    qint64 bytes = 0;

    QJsonObject manifestEntry() const;
};

/// The song, its graphics, and what lies beside the song under its name. Either path may be empty.
QList<BundleAsset> collectKaraokeAssets(const QString &mediaPath, const QString &cdgPath);

/// The copy appears whole or not at all.
[[nodiscard]] bool copyBundleAsset(const BundleAsset &asset, const QString &bundlePath,
                                   const std::atomic_bool &cancelled);

} // namespace kest::qtquick
