#include "library/MediaPreflight.h"

namespace kest::qtquick {

void MediaPreflight::runMediaPreflight() {}

void MediaPreflight::showMediaPreflightIssues() {}

void MediaPreflight::hideMediaPreflightIssues() {}

void MediaPreflight::revealMediaPreflightIssue(int) {}

} // namespace kest::qtquick
