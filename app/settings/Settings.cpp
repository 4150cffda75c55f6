#include "settings/Settings.h"

#include "appearance/Appearance.h"
#include "audience/AudienceAds.h"
#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "desk/OperatorWindows.h"
#include "hotkeys/Hotkeys.h"
#include "library/FilenameCache.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "music/MusicPlaylists.h"
#include "platform/DataLocations.h"
#include "playback/Volumes.h"
#include "remote/RemoteService.h"
#include "reports/Statistics.h"
#include "settings/AppearanceSettings.h"
#include "settings/AudienceSettings.h"
#include "settings/EventSettings.h"
#include "settings/HotkeySettings.h"
#include "settings/InterfaceSettings.h"
#include "settings/LayoutSettings.h"
#include "settings/MediaFolderSettings.h"
#include "settings/MusicSettings.h"
#include "settings/PlaybackSettings.h"
#include "settings/PortableDocument.h"
#include "settings/ProfileSettings.h"
#include "settings/RecordingSettings.h"
#include "settings/SettingsWriter.h"
#include "settings/StoredTypes.h"
#include "sound/AudioOutputs.h"
#include "sound/AudioRoutes.h"
#include "sound/Equalizer.h"

#include <QFileInfo>
#include <QTimer>

#include <utility>

namespace kest::qtquick {

namespace {

/// A row may rely on the rows above it.
SettingsTable allSettings(Features &features)
{
    SettingsTable all;
    for (const auto &table :
         {audienceSettings, musicSettings, playbackSettings, recordingSettings, interfaceSettings, layoutSettings,
          appearanceSettings, profileSettings, mediaFolderSettings, eventSettings, hotkeySettings}) {
        SettingsTable rows = table(features);
        std::move(rows.begin(), rows.end(), std::back_inserter(all));
    }
    return all;
}

QJsonObject profileDocument(const SettingsTable &rows, std::function<QVariant()> SettingRow::*value)
{
    QVariantMap document;
    for (const SettingRow &row : rows) {
        if (row.*value)
            document.insert(row.profileKey, (row.*value)());
    }
    return QJsonObject::fromVariantMap(document);
}

} // namespace

/// What new settings act on only when it changed.
struct Settings::Watched
{
    QString mediaFolder;
    int searchCacheWords;
    RemoteService::Settings remote;
    QString windowOpenMode;

    explicit Watched(const Features &features)
        : mediaFolder(features.mediaFolders->settings.mediaFolder)
        , searchCacheWords(features.filenameCache->settings.commonSearchCacheWordLimit)
        , remote(features.remote->settings)
        , windowOpenMode(features.windows->settings.operatorWindowOpenMode)
    {}
};

void Settings::load()
{
    m_settingsSaveTimer = new QTimer(&m_notify);
    m_settingsSaveTimer->setSingleShot(true);
    m_settingsSaveTimer->setInterval(350ms);
    QObject::connect(m_settingsSaveTimer, &QTimer::timeout, &m_notify, [this] { saveSettings(); });
    m_writer = std::make_shared<SettingsWriter>(portableSettingsFilePath());
    m_rows = allSettings(m_features);
    m_captured.resize(m_rows.size());

    const PortableDocument document = readPortableDocument(portableSettingsFilePath());
    std::vector<const SettingRow *> mistyped;
    {
        QSettings store;
        mistyped = takeOutMistypedValues(store, m_rows);
        for (const SettingRow &row : m_rows) {
            if (row.load)
                row.load(store);
        }
        openProfileSecurity(m_features, store);
        const QString agreed = SettingsWriter::storedVersion(store);
        m_writer->agreeWith({agreed, agreed == document.version ? document.content : QJsonObject()});
    }
    m_portableSettingsModifiedAt = document.modifiedAt;
    const bool isEdited = document.version != m_writer->agreedVersion();
    for (const SettingRow *row : mistyped) { // The document may still know what the store has lost.
        if (row->apply && document.state == PortableDocument::Usable)
            row->apply(document.content);
    }
    // The Music decks start flat, unless the document says otherwise.
    if (isEdited || document.state != PortableDocument::Usable) {
        Equalizer::Settings &equalizer = m_features.equalizer->settings;
        equalizer.fillerDeckAEqualizerGains = equalizer.fillerDeckBEqualizerGains = Equalizer::flatGains();
    }
    m_settingsApplying = isEdited && applyPortableSettings(document);
    saveSettings();
    m_settingsApplying = false;
}

bool Settings::applyPortableSettings(const PortableDocument &document)
{
    if (document.state != PortableDocument::Usable)
        return false;
    const QJsonObject content = withoutMistypedMembers(document.content, portableSettingsFilePath(), m_rows);
    for (const SettingRow &row : m_rows) {
        if (row.apply)
            row.apply(content);
    }
    m_portableSettingsModifiedAt = document.modifiedAt;
    m_writer->agreeWith({document.version, document.content});
    m_document.clear();
    return true;
}

QJsonObject Settings::currentDJProfileSettings() const
{
    return profileDocument(m_rows, &SettingRow::captured);
}

QJsonObject Settings::defaultDJProfileSettings() const
{
    return profileDocument(m_rows, &SettingRow::ofDefaultProfile);
}

void Settings::applyDJProfileSettings(const QJsonObject &settings)
{
    const Watched before(m_features);
    m_features.equalizer->leaveEqualizerContext();
    for (const SettingRow &row : m_rows) {
        if (row.fromProfile && !row.profileKey.isEmpty())
            row.fromProfile({settings, row.profileKey});
    }
    m_features.equalizer->activateEqualizerContext();
    m_features.playlists->followSettings();
    m_features.remote->configureRemoteQueueServer();
    m_features.hotkeys->rebuildHotkeyRows();
    m_features.statistics->rebuildStatisticsRows();
    followNewSettings(before);
}

QString Settings::validateImportedDJProfileSettings(const QJsonObject &settings, const QString &label) const
{
    return profileSettingsOffence(m_rows, settings, label);
}

// --- Saving ----------------------------------------------------------------------------------------------------------

void Settings::saveSoon()
{
    if (m_settingsSaveTimer && !m_features.shuttingDown)
        m_settingsSaveTimer->start();
}

void Settings::flushControlSettings()
{
    if (m_settingsSaveTimer && m_settingsSaveTimer->isActive())
        saveSettings();
    m_features.equalizer->flushPendingEqualizerSave();
}

void Settings::saveSettings()
{
    if (m_rows.empty())
        return;
    if (m_features.shuttingDown) {
        saveAndSync();
        return;
    }
    saveProfileSecurity(m_features);
    captureChanges();
    writeInBackground();
}

bool Settings::saveOrElse(const std::function<void()> &failed)
{
    const bool passwordsSaved = saveProfileSecurity(m_features);
    captureChanges();
    writeInBackground(failed);
    return passwordsSaved;
}

bool Settings::saveAndSync()
{
    if (m_rows.empty())
        return false;
    const bool passwordsSaved = saveProfileSecurity(m_features);
    // An unchanged document is not written again, so look that it is still there. At the end of the program nobody
    // asks, and an edit that is half done is left alone.
    if (!m_features.shuttingDown && readPortableDocument(portableSettingsFilePath()).state != PortableDocument::Usable)
        m_document.clear();
    captureChanges();
    const SettingsWriter::Outcome outcome = m_writer->write();
    written(outcome);
    return passwordsSaved && !m_settingsApplying && outcome.nativeStored && outcome.documentStored();
}

/// Long lists are shared, not copied, and equal ones are told by their address: this costs next to nothing.
void Settings::captureChanges()
{
    m_settingsSaveTimer->stop();
    SettingsWriter::Values changed;
    QVariantMap document{{u"version"_s, 1}};
    for (std::size_t i = 0; i < m_rows.size(); ++i) {
        const SettingRow &row = m_rows[i];
        if (row.put && !m_settingsApplying)
            row.put(document);
        const QVariant value = row.stored ? row.stored() : QVariant();
        if (!row.stored || (m_captured[i].isValid() && m_captured[i] == value))
            continue;
        m_captured[i] = value;
        changed.insert(row.key, {value, row.encode, row.isGroup});
    }
    if (m_settingsApplying || document == m_document)
        document.clear();
    else
        m_document = document;
    m_writer->submit(changed, document);
}

void Settings::writeInBackground(const std::function<void()> &failed)
{
    // The writer is also idle while it writes, so whoever wants to know how that ends sends a job after it.
    if (m_writer->isIdle() && !failed)
        return;
    ++m_writesRunning;
    inBackground<SettingsWriter::Outcome>([writer = m_writer] { return writer->write(); },
                                          [this, failed](const SettingsWriter::Outcome &outcome) {
                                              --m_writesRunning;
                                              written(outcome);
                                              if (failed && !outcome.nativeStored)
                                                  failed();
                                          },
                                          [this, failed](const QString &) {
                                              --m_writesRunning;
                                              m_documentBehind = true;
                                              if (!failed)
                                                  saveSoon();
                                              else if (!saveAndSync())
                                                  failed();
                                          });
}

void Settings::written(const SettingsWriter::Outcome &outcome)
{
    m_documentBehind = !outcome.documentStored();
    if (outcome.document && outcome.document->modifiedAt >= 0)
        m_portableSettingsModifiedAt = outcome.document->modifiedAt;
    if (!outcome.nativeStored)
        report(u"Settings cannot be saved to %1"_s.arg(QSettings().fileName()));
    else
        report(outcome.document ? outcome.document->report : QString());
}

/// Says once what keeps the settings from being saved, not with every save.
void Settings::report(const QString &text)
{
    if (std::exchange(m_lastReport, text) == text || text.isEmpty())
        return;
    writeSessionTrace(u"settings.document"_s, {{u"report"_s, text}});
    if (m_features.shuttingDown)
        return;
    m_features.feedback->showToast(text); // A returning event soon takes the status line.
    tell(text);
}

// --- Edits from outside ----------------------------------------------------------------------------------------------

void Settings::start()
{
    auto *poll = new QTimer(&m_notify);
    QObject::connect(poll, &QTimer::timeout, &m_notify, [this] { pollPortableSettings(); });
    poll->start(2s);
}

void Settings::pollPortableSettings()
{
    if (m_settingsApplying || m_writesRunning > 0)
        return;
    const QFileInfo file(portableSettingsFilePath());
    if (!file.exists() && !file.isSymLink()) {
        m_document.clear();
        saveSettings();
        return;
    }
    const qint64 modifiedAt = file.lastModified().toMSecsSinceEpoch();
    if (modifiedAt < 0 || modifiedAt == m_portableSettingsModifiedAt)
        return;
    if (m_settingsSaveTimer->isActive()) // What was set here a moment ago joins the edit first.
        return saveSettings();
    const PortableDocument document = readPortableDocument(file.filePath());
    if (m_documentBehind && document.version == m_writer->agreedVersion()) {
        m_portableSettingsModifiedAt = modifiedAt; // Touched, but still older than what is set here.
        return;
    }
    const Watched before(m_features);
    m_settingsApplying = true;
    const bool applied = applyPortableSettings(document);
    if (applied)
        saveSettings();
    m_settingsApplying = false;
    if (applied) {
        followNewSettings(before);
        const RemoteService::Settings remote = m_features.remote->settings;
        if (remote.remoteQueuePort != before.remote.remoteQueuePort ||
            remote.remoteQueueEnabled != before.remote.remoteQueueEnabled)
            remote.remoteQueueEnabled ? m_features.remote->startRemoteQueue() : m_features.remote->stopRemoteQueue();
    }
    // The next poll tries again, but an edit that stays unusable is reported once.
    if (applied || std::exchange(m_refusedModifiedAt, modifiedAt) != modifiedAt) {
        tell(applied ? u"Portable settings reloaded"_s : u"Portable settings could not be reloaded"_s);
    }
}

void Settings::followNewSettings(const Watched &before)
{
    kest_core_set_music_volume(m_features.core.get(), m_features.volumes->settings.musicVolume);
    m_features.appearance->useSettings();
    m_features.ads->scheduleChanged();
    m_features.sound->applyAudioProcessorSettings();
    m_features.audioOutputs->refreshAudioOutputDevices();
    m_features.mediaFolders->refreshMediaLocationState();
    const Watched now(m_features);
    if (now.mediaFolder != before.mediaFolder && !now.mediaFolder.isEmpty())
        m_features.mediaIndex->reindexMediaFolderRoots(now.mediaFolder, true);
    else if (now.searchCacheWords != before.searchCacheWords)
        m_features.filenameCache->rebuildCommonSearchCache();
    if (now.windowOpenMode != before.windowOpenMode) // Else the window stays as the operator has put it.
        Q_EMIT m_notify.operatorWindowOpenModeChanged();
    for (const auto signal : {&OperatorSignals::playbackControlsChanged, &OperatorSignals::equalizerChanged,
                              &OperatorSignals::audiencePresentationChanged, &OperatorSignals::audienceMarqueeChanged,
                              &OperatorSignals::hotkeysChanged})
        Q_EMIT(m_notify.*signal)();
}

} // namespace kest::qtquick
