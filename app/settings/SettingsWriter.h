#pragma once
#include "settings/PortableDocument.h"

#include <QMap>
#include <QMutex>
#include <QSettings>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Puts settings on disk, in the native store and the portable document, away from the GUI thread: a long Music
/// playlist takes its time. What was handed over last wins. Any thread may call.
///
/// The native store remembers which version of the document it agrees with. At the next start only another version is
/// an edit from outside, however old the document has become.
class SettingsWriter
{
public:
    struct Value
    {
        QVariant value;
        QVariant (*encode)(const QVariant &value) = nullptr;
        bool isGroup = false;
    };
    struct Outcome
    {
        bool nativeStored = false;
        std::optional<DocumentOutcome> document; ///< When it had to be written.

        bool documentStored() const { return !document || document->ok; }
    };
    using Values = QMap<QString, Value>;

    explicit SettingsWriter(const QString &documentPath) : m_documentPath(documentPath) {}

    /// Hands over changed values by key, and the document's sections; an empty document leaves the file alone.
    void submit(const Values &changed, const QVariantMap &document);
    /// Writes what was handed over. What could not be written waits for the next call.
    Outcome write();

    bool isIdle() const;
    QString agreedVersion() const { return agreed().version; }
    /// That document was read: one that still waits is older, and dropped.
    void agreeWith(const KnownDocument &document);
    /// As the native store remembers it.
    static QString storedVersion(const QSettings &store);

private:
    KnownDocument agreed() const;
    bool storeValues(const Values &values) const;

    const QString m_documentPath;
    mutable QMutex m_waitingLock; ///< Guards what waits and the agreed document.
    Values m_changed;
    QVariantMap m_document;
    KnownDocument m_agreed;
    bool m_versionChanged = false;
    QMutex m_writeLock;
};

/// Leaves the store untouched when it holds the value already.
void writeSettingIfChanged(QSettings &store, const QString &key, const QVariant &value);

} // namespace kest::qtquick
