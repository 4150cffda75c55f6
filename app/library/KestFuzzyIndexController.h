#pragma once
#include "base/Literals.h"

#include <QByteArray>
#include <QObject>
#include <QString>
#include <QStringList>
#include <QTimer>

#include <functional>

class QProcess;

namespace kest::qtquick {

/// Keeps kest-indexer running over the media folders and tells when it published a new index.
class KestFuzzyIndexController : public QObject
{
    Q_OBJECT

public:
    explicit KestFuzzyIndexController(QObject *parent = nullptr);
    ~KestFuzzyIndexController() override;

    /// (Re)starts the indexer, without waiting for the end of one that runs. Without a folder to look at, that one
    /// keeps running.
    void start(const QStringList &mediaRoots, const QString &outputFolder, int intervalSeconds);
    /// Waits until the indexer is gone, 6 seconds at most.
    void stop();
    /// Takes over the index that an earlier run left in the folder.
    bool adoptExistingIndex(const QString &outputFolder);

    /// Names folders whose songs the next update will lack. Told once.
    void whenFoldersAreLeftOut(std::function<void(const QString &)> tell) { m_tellLeftOut = std::move(tell); }

    bool isRunning() const;
    QString statusText() const { return m_statusText; }
    /// The folder of the generation last announced, or nothing.
    QString liveGenerationPath() const;

    /// The path of the indexer program, or nothing.
    static QString findIndexer();

Q_SIGNALS:
    void updated(const QString &status);
    void unavailable(const QString &status);

private:
    void onFinished(bool cleanly);
    void readLines();
    void readComplaints();
    bool takeGeneration(const QString &statusWithoutManifest);
    void fail(const QString &status);

    QProcess *m_process;
    /// The command that starts as soon as the running indexer is gone. Until then nothing that one says counts.
    QStringList m_successor;
    QTimer m_killTimer;
    QString m_outputFolder;
    QString m_liveGeneration;
    QString m_statusText = u"Kest fuzzy index not running"_s;
    QByteArray m_lineBuffer;
    std::function<void(const QString &)> m_tellLeftOut;
};

} // namespace kest::qtquick
