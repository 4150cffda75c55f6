#include "desk/SessionIdentity.h"

#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "rotation/SessionTimeline.h"

#include <QLocale>

namespace kest::qtquick {

QString normalizedSessionName(const QString &name)
{
    QString text = name.simplified();
    text.remove(QChar(u'\0'));
    text = text.left(160).trimmed();
    if (!text.isEmpty() && text.back().isHighSurrogate())
        text.chop(1);
    return text;
}

bool SessionIdentity::requireSessionReady()
{
    if (!m_sessionReadyConfirmed)
        Q_EMIT m_notify.sessionConfirmationRequested();
    return m_sessionReadyConfirmed;
}

void SessionIdentity::confirmSessionReady()
{
    if (m_sessionReadyConfirmed)
        return;
    m_sessionReadyConfirmed = true;
    Q_EMIT m_notify.changed();
}

QString SessionIdentity::sessionDisplayName() const
{
    if (!m_sessionCustomName.isEmpty())
        return m_sessionCustomName;
    const QString profile = m_features.profiles->profileName().trimmed();
    const QDateTime started = m_sessionStartedAt.isValid() ? m_sessionStartedAt : QDateTime::currentDateTime();
    return u"%1 — %2"_s.arg(profile.isEmpty() ? u"Default"_s : profile,
                            QLocale::system().toString(started, QLocale::ShortFormat));
}

bool SessionIdentity::renameSession(const QString &name)
{
    if (!m_features.timeline->ensureEventEditable() || m_features.recovery->recoveryProtected())
        return false;
    const QString newName = normalizedSessionName(name);
    if (newName == m_sessionCustomName)
        return true;
    m_sessionCustomName = newName;
    Q_EMIT m_notify.sessionMetadataChanged();
    Q_EMIT m_notify.changed();
    m_features.recovery->saveEventRecovery();
    return m_features.recovery->flushRecoveryWriter(true);
}

QString SessionIdentity::sessionStartText() const
{
    return QLocale::system().toString(m_sessionStartedAt.isValid() ? m_sessionStartedAt : QDateTime::currentDateTime(),
                                      QLocale::LongFormat);
}

QString SessionIdentity::sessionStartedAtIso() const
{
    return (m_sessionStartedAt.isValid() ? m_sessionStartedAt : QDateTime::currentDateTime())
        .toString(Qt::ISODateWithMs);
}

void SessionIdentity::showSessionDialog()
{
    m_sessionDialogVisible = true;
    m_features.recovery->refreshRecoveryArchives();
    tell(u"Session management visible"_s);
}

void SessionIdentity::hideSessionDialog()
{
    m_sessionDialogVisible = false;
    tell(u"Session management hidden"_s);
}

void SessionIdentity::restore(const QString &customName, const QDateTime &startedAt)
{
    m_sessionCustomName = customName;
    m_sessionStartedAt = startedAt;
    Q_EMIT m_notify.sessionMetadataChanged();
}

void SessionIdentity::clearEvent()
{
    m_sessionReadyConfirmed = false;
    restore({}, QDateTime::currentDateTime());
}

} // namespace kest::qtquick
