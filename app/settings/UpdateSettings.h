#pragma once
#include "base/Literals.h"

#include <QSettings>
#include <QString>

namespace kest::qtquick {

/// Software updates. Their controller stands outside the operator state and keeps these itself.
struct KestUpdateSettings
{
    bool enabled = false;
    QString channel = u"stable"_s; ///< Or "private".
};

KestUpdateSettings loadUpdateSettings(const QSettings &store);
void saveUpdateSettings(QSettings &store, KestUpdateSettings update);

QString normalizeUpdateChannel(const QString &channel);

} // namespace kest::qtquick
