#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// The lyrics picture for the position of the song.
class CdgFeed : public Feature
{
public:
    using Feature::Feature;

    QString cdgFrameDataUrl() const { return m_cdgFrameDataUrl; }

private:
    QString m_cdgFrameDataUrl;
};

} // namespace kest::qtquick
