#pragma once
#include "base/Feature.h"

#include <QVariant>

namespace kest::qtquick {

/// What the window shows, kept in step with the features: rebuilt after an edit, announced only where it changed.
class PublishedState : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    /// Rebuilds every published list from the event and tells the window once. Every edit ends here.
    void refreshPublishedState();
    /// The part of it that an edit of the rotation or a queue touches; announces nothing.
    void refreshRotation();
    /// Announces playback, equalizer and status values that differ from what was last announced. Cheap enough for
    /// every step of a fade.
    void publishDerivedState();

private:
    void onOperatorStateChanged();
    void publishHotkeys();
    QVariantList playbackValues() const;
    QVariantList equalizerValues() const;

    QVariantList m_playbackSnapshot;
    QVariantList m_equalizerSnapshot;
    QVariantList m_hotkeyRows;
    QVariantList m_functionKeyHotbarRows;
    int m_selectedSingerIndex = -1;
};

} // namespace kest::qtquick
