#include "reports/SessionHistoryLock.h"

#include "profiles/ProfilePasswords.h"

namespace kest::qtquick {

namespace {

bool isOwner(const AuditAdminState &state, const QString &password)
{
    return state.passwordHash.isEmpty() ||
           state.passwordHash.compare(legacyPasswordHash(password), Qt::CaseInsensitive) == 0;
}

AuditAdminTransition wrongPassword(const AuditAdminState &state)
{
    return {state, QStringLiteral("Owner password is incorrect")};
}

AuditAdminTransition opened(const AuditAdminState &state)
{
    return {.state = {.panelVisible = true, .unlocked = true, .passwordHash = state.passwordHash},
            .message = QStringLiteral("Session History visible"),
            .accepted = true,
            .refreshSessions = true};
}

AuditAdminTransition withPassword(AuditAdminState state, const QString &password, const QString &message)
{
    state.passwordHash = legacyPasswordHash(password);
    return {.state = state, .message = message, .accepted = true, .persistSettings = true};
}

} // namespace

AuditAdminTransition showAuditAdminTransition(const AuditAdminState &state)
{
    if (state.unlocked)
        return opened(state);
    AuditAdminTransition prompt =
        closeAuditAdminTransition(state, QStringLiteral("Session History requires owner password"));
    prompt.state.gateVisible = true;
    return prompt;
}

AuditAdminTransition closeAuditAdminTransition(const AuditAdminState &state, const QString &message)
{
    return {.state = {.passwordHash = state.passwordHash},
            .message = message,
            .clearSessionData = true,
            .notifySelection = true};
}

AuditAdminTransition unlockAuditAdminTransition(const AuditAdminState &state, const QString &password)
{
    return isOwner(state, password) ? opened(state) : wrongPassword(state);
}

AuditAdminTransition setAuditAdminPasswordTransition(const AuditAdminState &state, const QString &password,
                                                     const QString &confirmPassword)
{
    const QString wanted = password.trimmed();
    if (!state.unlocked)
        return {state, QStringLiteral("Unlock Session History before changing the password")};
    if (wanted.isEmpty())
        return {state, QStringLiteral("Owner password cannot be empty")};
    if (wanted != confirmPassword.trimmed())
        return {state, QStringLiteral("Owner passwords do not match")};
    return withPassword(state, wanted, QStringLiteral("Owner password updated"));
}

AuditAdminTransition clearAuditAdminPasswordTransition(const AuditAdminState &state, const QString &password)
{
    if (!state.unlocked)
        return {state, QStringLiteral("Unlock Session History before clearing the password")};
    if (!isOwner(state, password))
        return wrongPassword(state);
    return withPassword(state, {}, QStringLiteral("Owner password cleared"));
}

} // namespace kest::qtquick
