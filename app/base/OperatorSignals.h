#pragma once
#include <QIODevice>

namespace kest::qtquick {

/// The signals of the operator state, in the order of its contract with QML. Features emit them, and hang their
/// timers and connections on this object.
class OperatorSignals : public QObject
{
    Q_OBJECT
    // A notify signal with an argument is only found in the class that declares it.
    Q_PROPERTY(QIODevice *fillerDeckAMediaDevice READ fillerDeckAMediaDevice NOTIFY fillerMediaSourceChanged)
    Q_PROPERTY(QIODevice *fillerDeckBMediaDevice READ fillerDeckBMediaDevice NOTIFY fillerMediaSourceChanged)

public:
    explicit OperatorSignals(QObject *parent = nullptr) : QObject(parent) {}

    virtual QIODevice *fillerDeckAMediaDevice() const = 0;
    virtual QIODevice *fillerDeckBMediaDevice() const = 0;

Q_SIGNALS:
    void statusChanged();
    void toastChanged();
    void tonightBarRowsChanged();
    void playbackControlsChanged();
    void audiencePresentationChanged();
    void audienceMarqueeChanged();
    void upcomingAudienceAdSlotsChanged();
    void scheduledAudienceAdsChanged();
    void scheduledAudienceAdChanged();
    void equalizerChanged();
    void effectsChanged();
    void effectsBeatChanged();
    void appearanceChanged();
    void hotkeysChanged();
    void actionKeyCalibrationChanged();
    void actionKeyLearningChanged();
    void actionKeyAliasActivated(const QString &actionId);
    void singerRowsChanged();
    void singerSelectionChanged();
    void diagnosticsChanged();
    void auditSelectionChanged();
    void networkRequestLogChanged();
    void sessionMetadataChanged();
    void lyricsSyncChanged();
    void cdgFrameChanged();
    void cdgFrameSampled();
    void playbackProgressChanged();
    void currentMediaSourceChanged();
    void fillerMediaSourceChanged(bool deckA);
    void fillerProgressChanged();
    void focusedWindowChanged();
    void changed();
    void recoveryStateChanged();
    void shellLayoutChanged();
    void equalizerMetersChanged();
    void primaryPlaybackConfirmationRequested(const QString &actionName);
    void duplicateQueueConfirmationRequested(const QString &message);
    void queueActivationConfirmationRequested(const QString &message);
    void sessionConfirmationRequested();
    void songSearchRequested();
    void seekRequested(double positionMilliseconds);
    void restorePlaybackPositionRequested(double positionMilliseconds);
    void operatorWindowOpenModeChanged();
};

} // namespace kest::qtquick
