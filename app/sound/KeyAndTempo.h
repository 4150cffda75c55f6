#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

/// Key and tempo of the karaoke song. The audio processors follow every change at once.
class KeyAndTempo : public Feature
{
public:
    using Feature::Feature;

    double playbackTempo() const { return settings.playbackTempo; }
    void setPlaybackTempo(double value);
    int playbackKeySemitones() const { return settings.playbackKeySemitones; }
    void setPlaybackKeySemitones(int value);

    void resetPlaybackAdjustments();
    /// The voice for which they were set has left the stage.
    void returnToNormal();

    /// What stays between nights.
    struct Settings
    {
        double playbackTempo = 1.0;
        int playbackKeySemitones = 0;
    } settings;

private:
    void apply(const QString &status);
};

} // namespace kest::qtquick
