#pragma once
#include "base/Feature.h"

#include <QJsonArray>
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
    /// How many songs wait for a singer of that name, without those that are queued for them again.
    int restorableSingerQueueCount(const QString &name) const;
    /// Adds the singer; what waited is queued again, or forgotten when it is not wanted.
    void addSingerWithRestore(const QString &name, bool restoreQueuedSongs);
    /// The singer is in the rotation already. What waited is forgotten when they have all of it.
    void singerIsHere(const QString &name);
    /// A new event waits for nobody.
    void clearEvent();

private:
    void storeRemovedQueues(const QJsonObject &removed);
    void forgetQueue(const QString &key);
    QString savedKey(const QString &name) const;
    QJsonObject savedQueue(const QString &key) const;
    QJsonArray missingSongs(const QJsonObject &saved, const QString &key) const;
    int restoreQueue(const QJsonObject &saved, const QString &key);
};

} // namespace kest::qtquick
