#pragma once
#include "operator/Feature.h"

#include <QVariant>

namespace kest::qtquick {

/// The fifteen bands of the karaoke song, and each singer's own setting.
class Equalizer : public Feature
{
public:
    using Feature::Feature;

    QVariantList equalizerBandFrequencies() const { return m_equalizerBandFrequencies; }
    QVariantList equalizerGains() const { return m_equalizerGains; }
    QVariantList fillerDeckAEqualizerGains() const { return m_fillerDeckAEqualizerGains; }
    QVariantList fillerDeckBEqualizerGains() const { return m_fillerDeckBEqualizerGains; }
    bool equalizerBandsLocked() const { return settings.equalizerBandsLocked; }
    void setEqualizerBandsLocked(bool value);
    bool equalizerAppliesToFiller() const { return m_equalizerAppliesToFiller; }
    void setEqualizerAppliesToFiller(bool value);
    bool mainEqualizerRouteEnabled() const { return m_mainEqualizerRouteEnabled; }
    bool fillerEqualizerRouteEnabled() const { return m_fillerEqualizerRouteEnabled; }
    QVariantList equalizerMeterLevels() const { return m_equalizerMeterLevels; }
    QVariantList fillerDeckAEqualizerMeterLevels() const { return m_fillerDeckAEqualizerMeterLevels; }
    QVariantList fillerDeckBEqualizerMeterLevels() const { return m_fillerDeckBEqualizerMeterLevels; }
    bool equalizerProfilesPersist() const { return settings.equalizerProfilesPersist; }
    void setEqualizerProfilesPersist(bool value);
    bool equalizerResetOnProfileChange() const { return settings.equalizerResetOnProfileChange; }
    void setEqualizerResetOnProfileChange(bool value);

    void setEqualizerBandGain(int index, double gainDb);
    void resetEqualizer();
    void saveCurrentEqualizerAsSingerDefault();
    void loadSingerDefaultEqualizer();
    void resetSingerDefaultEqualizer();

    /// What stays between nights.
    struct Settings
    {
        bool equalizerBandsLocked = false;
        bool equalizerProfilesPersist = true;
        bool equalizerResetOnProfileChange = false;
    } settings;

private:
    QVariantList m_equalizerBandFrequencies;
    QVariantList m_equalizerGains;
    QVariantList m_fillerDeckAEqualizerGains;
    QVariantList m_fillerDeckBEqualizerGains;
    bool m_equalizerAppliesToFiller = false;
    bool m_mainEqualizerRouteEnabled = false;
    bool m_fillerEqualizerRouteEnabled = false;
    QVariantList m_equalizerMeterLevels;
    QVariantList m_fillerDeckAEqualizerMeterLevels;
    QVariantList m_fillerDeckBEqualizerMeterLevels;
};

} // namespace kest::qtquick
