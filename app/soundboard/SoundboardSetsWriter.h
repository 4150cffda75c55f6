#pragma once
#include "soundboard/SoundboardSets.h"

#include <mutex>

namespace kest::qtquick {

/// Brings the newest sets to the disk, from whichever threads and in whatever order it is asked to.
class SoundboardSetsWriter
{
public:
    /// A file that was not understood is set aside before the first write.
    SoundboardSetsWriter(const QString &path, bool notUnderstood) : m_path(path), m_mustSetAside(notUnderstood) {}

    /// Takes the place of what waits; never waits for the disk.
    void offer(const SoundboardSetsDocument &document);
    /// Writes what waits, if anything. Answers why it could not; then it goes on waiting.
    [[nodiscard]] QString flush();

private:
    QString write(const SoundboardSetsDocument &document);

    const QString m_path;
    std::mutex m_offerMutex;
    SoundboardSetsDocument m_newest;
    int m_offered = 0;
    std::mutex m_diskMutex;
    int m_written = 0;
    bool m_mustSetAside;
};

} // namespace kest::qtquick
