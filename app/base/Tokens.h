#pragma once
#include <QByteArrayView>
#include <QString>

namespace kest::qtquick {

/// A random id as documents carry it: 36 characters, without braces.
QString newUuid();

/// Takes as long for a near miss as for a wild guess. An empty secret matches nothing.
bool isSameSecret(QByteArrayView secret, QByteArrayView offered);

} // namespace kest::qtquick
