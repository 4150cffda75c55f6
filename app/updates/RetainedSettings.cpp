#include "updates/RetainedSettings.h"

#include "base/Literals.h"
#include "updates/UpdateRecords.h"

#include <QDataStream>
#include <QSettings>

namespace kest::qtquick {

namespace {

constexpr qint32 schema = 1;
constexpr auto streamVersion = QDataStream::Qt_6_0;
constexpr qsizetype maximumBytes = 32 << 20;
constexpr qint32 maximumEntries = 10000;
constexpr qsizetype longestKey = 4096;

/// A settings file gives an empty list back as a value without a type.
QVariant typedValue(const QSettings &store, const QString &key)
{
    const QVariant value = store.value(key);
    return value.isValid() ? value : QVariant(QStringList());
}

bool writeEntries(const QSettings &store, const QStringList &keys, QByteArray &bytes, QString *error)
{
    if (store.status() != QSettings::NoError || keys.size() > maximumEntries)
        return refuseWith(error, u"Could not export update settings"_s);
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setVersion(streamVersion);
    stream << schema << qint32(keys.size());
    for (const QString &key : keys) {
        stream << key << typedValue(store, key);
        if (stream.status() != QDataStream::Ok || bytes.size() > maximumBytes)
            return refuseWith(error, u"Update settings export exceeded its limits"_s);
    }
    return true;
}

bool proveRoundTrip(const QSettings &store, const QStringList &keys, const QByteArray &bytes, QString *error)
{
    QVariantMap retained;
    if (!readRetainedSettings(bytes, &retained, error))
        return false;
    if (retained.size() != keys.size())
        return refuseWith(error, u"Retained update settings did not round trip"_s);
    for (const QString &key : keys) {
        const QVariant present = typedValue(store, key), kept = retained.value(key);
        if (present.metaType() != kept.metaType() || present != kept)
            return refuseWith(error, u"Retained update settings changed during serialization"_s);
    }
    return true;
}

} // namespace

std::optional<QByteArray> exportRetainedSettings(QSettings &store, QString *error)
{
    store.sync();
    const QStringList keys = store.allKeys();
    QByteArray bytes;
    if (!writeEntries(store, keys, bytes, error) || !proveRoundTrip(store, keys, bytes, error))
        return std::nullopt;
    return bytes;
}

bool readRetainedSettings(const QByteArray &bytes, QVariantMap *entries, QString *error)
{
    clearError(error);
    if (entries)
        entries->clear();
    if (!entries || bytes.size() > maximumBytes)
        return refuseWith(error, u"Retained settings exceed their limits"_s);
    QDataStream stream(bytes);
    stream.setVersion(streamVersion);
    qint32 version = 0, count = 0;
    stream >> version >> count;
    if (stream.status() != QDataStream::Ok || version != schema || count < 0 || count > maximumEntries)
        return refuseWith(error, u"Retained settings schema or count is invalid"_s);
    QVariantMap read;
    while (count-- > 0) {
        QString key;
        QVariant value;
        stream >> key >> value;
        if (stream.status() != QDataStream::Ok || key.isEmpty() || key.size() > longestKey ||
            key.contains(QChar::Null) || read.contains(key) || !value.isValid())
            return refuseWith(error, u"Retained settings entry is invalid"_s);
        read.insert(key, value);
    }
    if (!stream.atEnd())
        return refuseWith(error, u"Retained settings contain trailing data"_s);
    *entries = std::move(read);
    return true;
}

} // namespace kest::qtquick
