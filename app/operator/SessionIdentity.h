#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// The name and start of tonight's session, and the operator's word that it is ready.
class SessionIdentity : public Feature
{
public:
    using Feature::Feature;

    QString sessionDisplayName() const { return m_sessionDisplayName; }
    bool sessionDialogVisible() const { return m_sessionDialogVisible; }
    bool sessionReadyConfirmed() const { return m_sessionReadyConfirmed; }
    QString sessionStartText() const { return m_sessionStartText; }
    QString sessionStartedAtIso() const { return m_sessionStartedAtIso; }
    QString sessionCustomName() const { return m_sessionCustomName; }
    int sessionNameMaximumLength() const { return 160; }

    void confirmSessionReady();
    bool renameSession(const QString &name);
    void showSessionDialog();
    void hideSessionDialog();

private:
    QString m_sessionDisplayName;
    bool m_sessionDialogVisible = false;
    bool m_sessionReadyConfirmed = false;
    QString m_sessionStartText;
    QString m_sessionStartedAtIso;
    QString m_sessionCustomName;
};

} // namespace kest::qtquick
