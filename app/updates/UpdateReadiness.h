#pragma once
#include <QString>

namespace kest::qtquick {

struct Features;

/// What stands in the way of a restart into an update, in words for the operator; empty when the show is quiet.
QString updateReadinessBlockReason(const Features &features);

} // namespace kest::qtquick
