#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// The word cache that speeds up searches over file names.
class FilenameCache : public Feature
{
public:
    using Feature::Feature;

    int commonSearchCacheWordLimit() const { return settings.commonSearchCacheWordLimit; }
    void setCommonSearchCacheWordLimit(int value);
    QString commonSearchCacheStatus() const { return m_commonSearchCacheStatus; }
    int commonSearchCacheMinimumWords() const { return 100; }
    int commonSearchCacheMaximumWords() const { return 50000; }

    void rebuildCommonSearchCache();

    /// What stays between nights.
    struct Settings
    {
        int commonSearchCacheWordLimit = 25000;
    } settings;

private:
    QString m_commonSearchCacheStatus;
};

} // namespace kest::qtquick
