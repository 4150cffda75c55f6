#pragma once
#include "base/Feature.h"
#include "settings/SettingsTable.h"
#include "settings/SettingsWriter.h"

#include <QVariant>

#include <memory>
#include <vector>

class QTimer;

namespace kest::qtquick {

struct PortableDocument;

/// Saves what the DJ chose, and reads it back at the start: from the native store, then from kest.json, which the DJ
/// may edit or bring along from another machine.
class Settings : public Feature
{
public:
    using Feature::Feature;

    /// Reads every stored setting into the features. Runs before they start.
    void load();
    /// Watches kest.json for edits.
    void start() override;

    /// Saves 350 ms after the last change.
    void saveSoon();
    /// Takes what changed and writes it in the background; during shutdown at once.
    void saveSettings();
    /// False unless everything is on disk when it returns.
    bool saveAndSync();
    /// Saves like saveSettings. `failed` runs later, when the settings are not on disk. False when the passwords of the
    /// profiles, which have a file of their own, are not.
    bool saveOrElse(const std::function<void()> &failed);
    /// Saves now what saveSoon would save in a moment.
    void flushControlSettings();

    /// The present preferences as a DJ profile keeps them.
    QJsonObject currentDJProfileSettings() const;
    /// Those of the built-in profile, which is never stored.
    QJsonObject defaultDJProfileSettings() const;
    /// Makes these the present preferences; what is missing or unusable stays as it is. The caller saves and announces.
    void applyDJProfileSettings(const QJsonObject &settings);
    /// Why a profile file may not bring these settings; empty when it may.
    QString validateImportedDJProfileSettings(const QJsonObject &settings, const QString &label) const;

private:
    struct Watched;

    void captureChanges();
    void writeInBackground(const std::function<void()> &failed = {});
    void written(const SettingsWriter::Outcome &outcome);
    void report(const QString &text);

    bool applyPortableSettings(const PortableDocument &document);
    void pollPortableSettings();
    void followNewSettings(const Watched &before);

    SettingsTable m_rows;
    std::vector<QVariant> m_captured; ///< What each row last gave to the native store.
    QVariantMap m_document;           ///< What the portable document was last given.
    std::shared_ptr<SettingsWriter> m_writer;
    QTimer *m_settingsSaveTimer = nullptr;
    bool m_settingsApplying = false; ///< Settings come in from the document: it is not written meanwhile.
    bool m_documentBehind = false;   ///< The last document could not be written.
    int m_writesRunning = 0;
    qint64 m_portableSettingsModifiedAt = -1;
    qint64 m_refusedModifiedAt = -1; ///< Of the edit that was last found unusable.
    QString m_lastReport;
};

} // namespace kest::qtquick
