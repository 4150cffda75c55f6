#pragma once
#include <QList>
#include <QString>

#include <atomic>
#include <optional>

namespace kest::qtquick {

struct SoundboardClip
{
    QString name;
    QString path; ///< For a built-in clip that of its copy; its resource path only when there could be none.

    bool operator==(const SoundboardClip &) const = default;
};

struct SoundboardSet
{
    QString name;
    QList<SoundboardClip> clips;

    bool operator==(const SoundboardSet &) const = default;
};

/// What "soundboard-sets.json" holds: at least one set, and no two of one name.
struct SoundboardSetsDocument
{
    QList<SoundboardSet> sets;
    int selected = 0;
};

/// All or nothing. Makes the copies of the built-in clips that it names.
std::optional<SoundboardSetsDocument> parseSoundboardSets(const QByteArray &bytes);
QByteArray soundboardSetsJson(const SoundboardSetsDocument &document);

/// The built-in clips, with their resource paths.
QList<SoundboardClip> defaultSoundboardClips();

struct SoundboardCatalog
{
    /// The saved sets; without any, "Default": the built-in clips and those of the operator's folder.
    SoundboardSetsDocument document;
    bool setsFileNotUnderstood = false;
};
/// For a worker thread. Makes the folder.
SoundboardCatalog scanSoundboardCatalog(const QString &folder, const QString &setsPath,
                                        const std::atomic_bool &cancelled);

} // namespace kest::qtquick
