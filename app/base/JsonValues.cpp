#include "base/JsonValues.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace kest::qtquick {

bool jsonBool(const QJsonObject &object, const QString &key, bool fallback)
{
    return object.value(key).toBool(fallback);
}

double jsonDouble(const QJsonObject &object, const QString &key, double fallback)
{
    const QJsonValue value = object.value(key);
    return value.isDouble() && std::isfinite(value.toDouble()) ? value.toDouble() : fallback;
}

int jsonInt(const QJsonObject &object, const QString &key, int fallback)
{
    return roundedInt(jsonDouble(object, key, fallback));
}

QString jsonString(const QJsonObject &object, const QString &key, const QString &fallback)
{
    return object.value(key).toString(fallback);
}

QJsonObject jsonObject(const QJsonObject &object, const QString &key)
{
    return object.value(key).toObject();
}

QStringList jsonStringList(const QJsonObject &object, const QString &key)
{
    QStringList texts;
    const QJsonArray array = object.value(key).toArray();
    for (const QJsonValue &element : array) {
        if (element.isString())
            texts.append(element.toString());
    }
    return texts;
}

int roundedInt(double value)
{
    using Limits = std::numeric_limits<int>;
    if (std::isnan(value))
        return 0;
    return int(std::clamp(std::round(value), double(Limits::min()), double(Limits::max())));
}

} // namespace kest::qtquick
