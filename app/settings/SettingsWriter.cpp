#include "settings/SettingsWriter.h"

#include "base/Literals.h"
#include "platform/SettingsLock.h"

#include <QMutexLocker>

#include <utility>

namespace kest::qtquick {

namespace {

const QString agreedVersionKey = u"portable/agreedVersion"_s;

/// A file gives back texts, whatever type was put in.
bool holdsAlready(const QVariant &stored, const QVariant &value)
{
    if (value.typeId() == QMetaType::QVariantList)
        return stored.toStringList() == value.toStringList();
    QVariant converted = stored;
    return converted.convert(value.metaType()) ? converted == value
                                               : !stored.isValid() && value.toStringList().isEmpty();
}

void writeGroup(QSettings &store, const QString &group, const QVariantMap &members)
{
    store.beginGroup(group);
    const QStringList present = store.allKeys();
    for (const QString &key : present) {
        if (!members.contains(key))
            store.remove(key);
    }
    for (auto member = members.cbegin(); member != members.cend(); ++member)
        writeSettingIfChanged(store, member.key(), *member);
    store.endGroup();
}

} // namespace

void writeSettingIfChanged(QSettings &store, const QString &key, const QVariant &value)
{
    if (!store.contains(key) || !holdsAlready(store.value(key), value))
        store.setValue(key, value);
}

QString SettingsWriter::storedVersion(const QSettings &store)
{
    return store.value(agreedVersionKey).toString();
}

KnownDocument SettingsWriter::agreed() const
{
    const QMutexLocker lock(&m_waitingLock);
    return m_agreed;
}

void SettingsWriter::agreeWith(const KnownDocument &document)
{
    const QMutexLocker lock(&m_waitingLock);
    m_versionChanged = m_versionChanged || m_agreed.version != document.version;
    m_agreed = document;
    m_document.clear();
}

bool SettingsWriter::isIdle() const
{
    const QMutexLocker lock(&m_waitingLock);
    return m_changed.isEmpty() && m_document.isEmpty() && !m_versionChanged;
}

void SettingsWriter::submit(const Values &changed, const QVariantMap &document)
{
    const QMutexLocker lock(&m_waitingLock);
    m_changed.insert(changed);
    if (!document.isEmpty())
        m_document = document;
}

SettingsWriter::Outcome SettingsWriter::write()
{
    const QMutexLocker oneAtATime(&m_writeLock);
    Values changed;
    QVariantMap settings;
    {
        const QMutexLocker lock(&m_waitingLock);
        changed = std::exchange(m_changed, {});
        settings = std::exchange(m_document, {});
        m_versionChanged = false;
    }
    Outcome outcome;
    if (!settings.isEmpty()) {
        // The document goes first: should the program end in between, it differs from the agreed version and brings the
        // newer settings along.
        const DocumentOutcome document =
            writePortableSettingsFile(m_documentPath, QJsonObject::fromVariantMap(settings), agreed());
        outcome.document = document;
        const QMutexLocker lock(&m_waitingLock);
        if (document.ok)
            m_agreed = document.known;
        else if (m_document.isEmpty())
            m_document = settings;
    }
    const bool stored = storeValues(changed);
    if (!stored) {
        const QMutexLocker lock(&m_waitingLock);
        changed.insert(m_changed);
        m_changed = changed;
        m_versionChanged = true;
    }
    outcome.nativeStored = stored;
    return outcome;
}

bool SettingsWriter::storeValues(const Values &values) const
{
    QSettings store;
    if (!freeSettingsLock(store.fileName()))
        return false;
    for (auto entry = values.cbegin(); entry != values.cend(); ++entry) {
        if (entry->isGroup)
            writeGroup(store, entry.key(), entry->value.toMap());
        else
            writeSettingIfChanged(store, entry.key(), entry->encode ? entry->encode(entry->value) : entry->value);
    }
    writeSettingIfChanged(store, agreedVersionKey, agreedVersion());
    store.sync();
    return store.status() == QSettings::NoError;
}

} // namespace kest::qtquick
