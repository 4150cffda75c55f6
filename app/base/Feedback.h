#pragma once
#include "base/Feature.h"

#include <QString>

namespace kest::qtquick {

/// What the operator is told: the status line and the toast.
class Feedback : public Feature
{
public:
    using Feature::Feature;

    QString status() const { return m_status; }
    QString toastMessage() const { return m_toastMessage; }
    int toastSerial() const { return m_toastSerial; }

    /// Sets the status line; the window hears of it when publishStatus runs with the next change.
    void say(const QString &status) { m_status = status; }
    /// Emits statusChanged when the text is not the one last announced.
    void publishStatus();
    /// Shows a notice that fades; blanks show nothing, a repeated text shows again.
    void showToast(const QString &text);

private:
    QString m_status = u"Qt Quick parity shell ready"_s;
    QString m_publishedStatus;
    QString m_toastMessage;
    int m_toastSerial = 0;
};

} // namespace kest::qtquick
