#pragma once
#include "base/Feature.h"

#include <QDateTime>
#include <QString>

namespace kest::qtquick {

/// A session name as it is stored: single blanks, at most 160 characters.
QString normalizedSessionName(const QString &name);

/// The name and start of tonight's session, and the operator's word that it is ready.
class SessionIdentity : public Feature
{
public:
    using Feature::Feature;

    /// Asks the operator for that word when it is missing; false then.
    bool requireSessionReady();
    bool sessionReadyConfirmed() const { return m_sessionReadyConfirmed; }
    void confirmSessionReady();

    QString sessionCustomName() const { return m_sessionCustomName; }
    QString sessionDisplayName() const;
    int sessionNameMaximumLength() const { return 160; }
    /// False when the event may not be changed or the new name could not be saved.
    bool renameSession(const QString &name);

    QDateTime sessionStartedAt() const { return m_sessionStartedAt; }
    QString sessionStartText() const;
    QString sessionStartedAtIso() const;

    bool sessionDialogVisible() const { return m_sessionDialogVisible; }
    void showSessionDialog();
    void hideSessionDialog();

    /// Takes over the identity of a restored event.
    void restore(const QString &customName, const QDateTime &startedAt);
    /// A new event has no name, begins now and is not confirmed.
    void clearEvent();

private:
    QString m_sessionCustomName;
    QDateTime m_sessionStartedAt = QDateTime::currentDateTime();
    bool m_sessionReadyConfirmed = false;
    bool m_sessionDialogVisible = false;
};

} // namespace kest::qtquick
