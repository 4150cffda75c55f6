#pragma once
#include "base/Feature.h"

#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// Deleting singers, and giving their songs back when they return. The songs wait in the venue's saved session under
/// the singer's key.
class RemovedSingers : public Feature
{
public:
    using Feature::Feature;

    void deleteSinger(int index);
    void clearSingerQueue(int index);
    /// How many songs wait for a singer of that name.
    int restorableSingerQueueCount(const QString &name) const;
    /// Adds the singer; what waited is queued again, or forgotten when it is not wanted.
    void addSingerWithRestore(const QString &name, bool restoreQueuedSongs);
    /// A new event waits for nobody.
    void clearEvent();

private:
    void storeRemovedQueues(const QJsonObject &removed);
    QJsonObject savedQueue(const QString &key) const;
    int restoreQueue(const QJsonObject &saved, const QString &key);
};

} // namespace kest::qtquick
