#pragma once
#include "base/Feature.h"

#include <QVariant>

namespace kest::qtquick {

/// The readiness strip: what is set up for tonight, what is missing, and what comes next.
class TonightBar : public Feature
{
public:
    using Feature::Feature;

    /// Eight chips with "id", "label", "value", "state" ("ok", "warn", "busy" or "neutral"), "target" and the button
    /// that mends it: "fixTarget", "fixLabel", "fixVisible". Built anew for every reader.
    QVariantList tonightBarRows() const;

private:
    QVariantMap identityRow() const;
    QVariantMap libraryRow() const;
    QVariantMap mediaRow() const;
    QVariantMap audioRow() const;
    QVariantMap audienceRow() const;
    QVariantMap remoteRow() const;
    QVariantMap recoveryRow() const;
    QVariantMap nextRow() const;
};

} // namespace kest::qtquick
