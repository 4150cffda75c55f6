#include "reports/SessionHistoryLock.h"

#include "base/Literals.h"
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
    return {state, u"Owner password is incorrect"_s};
}

AuditAdminTransition opened(const AuditAdminState &state)
{
    return {.state = {.panelVisible = true, .unlocked = true, .passwordHash = state.passwordHash},
            .message = u"Session History visible"_s,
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
    AuditAdminTransition prompt = closeAuditAdminTransition(state, u"Session History requires owner password"_s);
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
        return {state, u"Unlock Session History before changing the password"_s};
    if (wanted.isEmpty())
        return {state, u"Owner password cannot be empty"_s};
    if (wanted != confirmPassword.trimmed())
        return {state, u"Owner passwords do not match"_s};
    return withPassword(state, wanted, u"Owner password updated"_s);
}

AuditAdminTransition clearAuditAdminPasswordTransition(const AuditAdminState &state, const QString &password)
{
    if (!state.unlocked)
        return {state, u"Unlock Session History before clearing the password"_s};
    if (!isOwner(state, password))
        return wrongPassword(state);
    return withPassword(state, {}, u"Owner password cleared"_s);
}

} // namespace kest::qtquick
