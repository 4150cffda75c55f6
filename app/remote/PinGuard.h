#pragma once
#include <QHash>
#include <QJsonObject>
#include <QList>
#include <QStringList>

namespace kest::qtquick {

/// Whom an address stands for where one sender may have many: of an IPv6 address its first 64 bits, which every phone
/// of one Wi-Fi shares.
QString remotePlace(const QString &address);

/// Stands between the phones and the singers' PINs, so that nobody finds one by trying. A login hears of at most ten
/// wrong PINs in a minute, whoever asks. Places where the right one has worked have a count of their own, so that the
/// singer is not shut out meanwhile. Times are milliseconds since 1970.
class PinGuard
{
public:
    static constexpr int longestWaitSeconds = 60;

    enum Verdict {
        NoPin, ///< None was sent, or the login has none.
        Right,
        Wrong,
        NotLookedAt, ///< Too many wrong ones came before it.
    };

    /// The first of the places that is known counts; each may be an address, or what else tells a phone from others.
    Verdict check(const QString &singerKey, const QJsonObject &login, const QString &code, const QStringList &places,
                  qint64 now);
    void remember(const QString &singerKey, const QStringList &places);

private:
    struct Wrongly
    {
        QString code;
        QString place; ///< Empty for all that are not known.
        QString login; ///< The PIN may have changed since.
        qint64 at = 0;
    };
    struct Known
    {
        QStringList places; ///< The last one first.
        QList<Wrongly> wrong;
    };

    QHash<QString, Known> m_logins;
};

} // namespace kest::qtquick
