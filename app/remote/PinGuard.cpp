#include "remote/PinGuard.h"

#include "base/Literals.h"
#include "remote/RemoteSingerRules.h"

#include <QHostAddress>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 window = 1000 * PinGuard::longestWaitSeconds;
constexpr qsizetype wrongPinsPerWindow = 10;
constexpr qsizetype mostPlaces = 20;

} // namespace

QString remotePlace(const QString &address)
{
    constexpr int sharedBits = 64;
    const QHostAddress host(address);
    if (host.protocol() != QAbstractSocket::IPv6Protocol)
        return address;
    Q_IPV6ADDR bytes = host.toIPv6Address();
    std::fill(std::begin(bytes.c) + sharedBits / 8, std::end(bytes.c), quint8(0));
    return QHostAddress(bytes).toString() + u"/64"_s;
}

PinGuard::Verdict PinGuard::check(const QString &singerKey, const QJsonObject &login, const QString &code,
                                  const QStringList &places, qint64 now)
{
    if (!isValidRemoteSingerCode(code) || !hasRemoteSingerCode(login))
        return NoPin;
    Known &known = m_logins[singerKey];
    const auto here = std::ranges::find_if(places, [&](const QString &place) { return known.places.contains(place); });
    const QString place = here == places.end() ? QString() : *here;
    const QString fingerprint = remoteSingerCodeFingerprint(login);

    known.wrong.removeIf([&](const Wrongly &wrong) { return wrong.at <= now - window; });
    // A phone may send its old PIN with every letter of a search, and that is one wrong PIN.
    if (std::ranges::any_of(known.wrong, [&](const Wrongly &w) { return w.code == code && w.login == fingerprint; }))
        return Wrong;
    if (std::ranges::count(known.wrong, place, &Wrongly::place) >= wrongPinsPerWindow)
        return NotLookedAt;
    if (!matchesRemoteSingerCode(login, code)) {
        known.wrong.append({code, place, fingerprint, now});
        return Wrong;
    }
    remember(singerKey, places);
    return Right;
}

void PinGuard::remember(const QString &singerKey, const QStringList &places)
{
    QStringList &known = m_logins[singerKey].places;
    for (const QString &place : places) {
        known.removeOne(place);
        known.prepend(place);
    }
    if (known.size() > mostPlaces)
        known.resize(mostPlaces);
}

} // namespace kest::qtquick
