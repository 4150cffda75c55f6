#pragma once
#include <QString>

#include <memory>

namespace kest::qtquick {

/// A file that one living process holds at a time. What the file says counts for nothing: it may name a host that has
/// been renamed since, or be zeros after a power failure. The system lets go of the lock when its owner dies.
class ProcessLock
{
public:
    enum State { Held, Taken, Failed };

    /// Tries once and does not wait.
    explicit ProcessLock(const QString &path);
    ~ProcessLock();

    State state() const { return m_state; }
    bool held() const { return m_state == Held; }

private:
    struct File;
    std::unique_ptr<File> m_file;
    State m_state = Failed;
};

} // namespace kest::qtquick
