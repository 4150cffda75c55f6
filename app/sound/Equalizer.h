#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

class QTimer;

namespace kest::qtquick {

/// The fifteen bands of the karaoke song, which follow the singer when that is wanted, and those of the Music decks.
/// Gains are in decibels.
class Equalizer : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override { flushPendingEqualizerSave(); }

    QVariantList equalizerBandFrequencies() const;
    QVariantList equalizerGains() const { return settings.equalizerGains; }
    void setEqualizerBandGain(int index, double gainDb);
    void resetEqualizer();
    bool equalizerBandsLocked() const { return settings.equalizerBandsLocked; }
    void setEqualizerBandsLocked(bool value);
    bool mainEqualizerRouteEnabled() const;

    // The Music decks
    QVariantList fillerDeckAEqualizerGains() const { return settings.fillerDeckAEqualizerGains; }
    QVariantList fillerDeckBEqualizerGains() const { return settings.fillerDeckBEqualizerGains; }
    void setFillerDeckEqualizerBandGain(bool deckB, int index, double gainDb);
    void resetFillerDeckEqualizer(bool deckB);
    bool fillerEqualizerRouteEnabled() const;
    /// Follows the Music track instead of the singer. It can only be switched off here.
    bool equalizerAppliesToFiller() const { return false; }
    void setEqualizerAppliesToFiller(bool value);

    // Levels of the same bands
    QVariantList equalizerMeterLevels() const { return m_equalizerMeterLevels; }
    QVariantList fillerDeckAEqualizerMeterLevels() const { return m_fillerDeckAEqualizerMeterLevels; }
    QVariantList fillerDeckBEqualizerMeterLevels() const { return m_fillerDeckBEqualizerMeterLevels; }

    // Each singer's own setting
    bool equalizerProfilesPersist() const { return settings.equalizerProfilesPersist; }
    void setEqualizerProfilesPersist(bool value);
    bool equalizerResetOnProfileChange() const { return settings.equalizerResetOnProfileChange; }
    void setEqualizerResetOnProfileChange(bool value);
    void saveCurrentEqualizerAsSingerDefault();
    void loadSingerDefaultEqualizer();
    void resetSingerDefaultEqualizer();
    /// Takes over the setting of whoever is live now.
    void activateEqualizerContext();
    /// For gains that come with a profile or venue: they are nobody's own, and are not saved as the live singer's.
    void leaveEqualizerContext();
    void flushPendingEqualizerSave();

    static QVariantList flatGains() { return QVariantList(15, 0.0); }

    /// What stays between nights.
    struct Settings
    {
        bool equalizerBandsLocked = false;
        bool equalizerProfilesPersist = true;
        bool equalizerResetOnProfileChange = false;
        QVariantList equalizerGains = flatGains(); ///< In decibels, one a band.
        QVariantList fillerDeckAEqualizerGains = flatGains();
        QVariantList fillerDeckBEqualizerGains = flatGains();
    } settings;

private:
    void gainsChanged(const QString &status);
    QVariantList &deckGains(bool deckB);
    void deckGainsChanged(const QString &status);

    bool m_appliesToFiller = false;
    QString m_equalizerContextPath;
    QString m_equalizerContextKind;
    QTimer *m_equalizerSaveTimer = nullptr;
    QTimer *m_meterTimer = nullptr;
    QVariantList m_equalizerMeterLevels = flatGains();
    QVariantList m_fillerDeckAEqualizerMeterLevels = flatGains();
    QVariantList m_fillerDeckBEqualizerMeterLevels = flatGains();
};

} // namespace kest::qtquick
