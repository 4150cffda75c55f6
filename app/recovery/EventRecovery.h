#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Keeps the running event safe and brings it back.
class EventRecovery : public Feature
{
public:
    using Feature::Feature;

    bool automaticallyLoadLastSession() const { return settings.automaticallyLoadLastSession; }
    void setAutomaticallyLoadLastSession(bool value);
    bool saveSessionOnQuit() const { return settings.saveSessionOnQuit; }
    void setSaveSessionOnQuit(bool value);
    QVariantList recoveryArchiveRows() const { return m_recoveryArchiveRows; }
    QString recoveryStatus() const { return m_recoveryStatus; }
    bool recoveryAvailable() const { return m_recoveryAvailable; }
    bool recoveryProtected() const { return m_recoveryProtected; }

    void saveEventRecovery();
    void restoreEventRecovery();
    bool importLegacySession(const QString &path);
    void discardEventRecovery();
    void refreshRecoveryArchives();
    void archiveCurrentSessionAndStartFresh();
    void restoreRecoveryArchive(int index);
    void openRecoveryArchivesFolder();
    void startNewEvent();

    /// Saves the event shortly after the last change.
    void autosaveSoon();

    /// False when another process owns the event; says so and protects the saved event.
    bool ensureEventOwned();
    bool isPreparingRestore() const { return false; }

    /// The guard of singer edits: skips a restore that is still running. Says why when it refuses.
    bool requireEditableSession();
    /// Waits until everything submitted is written.
    bool flushRecoveryWriter(bool requireSuccess);

    /// What stays between nights.
    struct Settings
    {
        bool automaticallyLoadLastSession = true;
        bool saveSessionOnQuit = true;
    } settings;

private:
    QVariantList m_recoveryArchiveRows;
    QString m_recoveryStatus = QStringLiteral("Event recovery not saved");
    bool m_recoveryAvailable = false;
    bool m_recoveryProtected = false;
};

} // namespace kest::qtquick
