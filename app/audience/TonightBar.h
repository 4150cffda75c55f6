#pragma once
#include "operator/Feature.h"

#include <QVariant>

namespace kest::qtquick {

/// What is ready for tonight and what comes next.
class TonightBar : public Feature
{
public:
    using Feature::Feature;

    QVariantList tonightBarRows() const { return m_tonightBarRows; }

private:
    QVariantList m_tonightBarRows;
};

} // namespace kest::qtquick
