#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Deleting singers, and giving their songs back when they return.
class RemovedSingers : public Feature
{
public:
    using Feature::Feature;

    int restorableSingerQueueCount(const QString &name);
    void addSingerWithRestore(const QString &name, bool restoreQueuedSongs);
    void deleteSinger(int index);
    void clearSingerQueue(int index);
};

} // namespace kest::qtquick
