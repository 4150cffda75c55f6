#include "base/Tokens.h"

#include <QUuid>

#include <sodium.h>

namespace kest::qtquick {

QString newUuid()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}

bool isSameSecret(QByteArrayView secret, QByteArrayView offered)
{
    return !secret.isEmpty() && secret.size() == offered.size() &&
           sodium_memcmp(secret.constData(), offered.constData(), std::size_t(secret.size())) == 0;
}

} // namespace kest::qtquick
