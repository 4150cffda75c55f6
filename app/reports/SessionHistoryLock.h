#pragma once
#include <QString>

namespace kest::qtquick {

/// The owner's password in front of the Session History: what each request makes of the lock.

struct AuditAdminState
{
    bool gateVisible = false; ///< The password is asked for.
    bool panelVisible = false;
    bool unlocked = false;
    QString passwordHash; ///< Empty without a password; every text opens then.
};

/// A refusal keeps the state and sets no flag.
struct AuditAdminTransition
{
    AuditAdminState state;
    QString message;
    bool accepted = false;
    bool refreshSessions = false;
    bool clearSessionData = false;
    bool notifySelection = false;
    bool persistSettings = false;
};

AuditAdminTransition showAuditAdminTransition(const AuditAdminState &state);
AuditAdminTransition closeAuditAdminTransition(const AuditAdminState &state, const QString &message);
AuditAdminTransition unlockAuditAdminTransition(const AuditAdminState &state, const QString &password);
/// Blanks around the new password are no part of it.
AuditAdminTransition setAuditAdminPasswordTransition(const AuditAdminState &state, const QString &password,
                                                     const QString &confirmPassword);
AuditAdminTransition clearAuditAdminPasswordTransition(const AuditAdminState &state, const QString &password);

} // namespace kest::qtquick
