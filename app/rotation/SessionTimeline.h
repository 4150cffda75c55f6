#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Every edit of the rotation or a queue as a step that can be undone.
class SessionTimeline : public Feature
{
public:
    using Feature::Feature;

    int undoCount() const { return m_undoCount; }
    int redoCount() const { return m_redoCount; }

    void undo();
    void redo();

private:
    int m_undoCount = 0;
    int m_redoCount = 0;
};

} // namespace kest::qtquick
