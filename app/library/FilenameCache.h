#pragma once
#include "base/Feature.h"

#include <QString>

namespace kest::qtquick {

class KestCommonCacheController;
struct CommonCacheFinishResult;

/// The word cache that speeds up searches over file names.
class FilenameCache : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    int commonSearchCacheWordLimit() const { return settings.commonSearchCacheWordLimit; }
    void setCommonSearchCacheWordLimit(int value);
    QString commonSearchCacheStatus() const;
    int commonSearchCacheMinimumWords() const { return kest_core_min_common_cache_word_limit(); }
    int commonSearchCacheMaximumWords() const { return kest_core_max_common_cache_word_limit(); }

    void rebuildCommonSearchCache();
    bool isBuilding() const;

    /// What stays between nights.
    struct Settings
    {
        int commonSearchCacheWordLimit = 25000;
    } settings;

private:
    void onFinished(const CommonCacheFinishResult &result, double elapsedMilliseconds);

    KestCommonCacheController *m_controller = nullptr;
};

} // namespace kest::qtquick
