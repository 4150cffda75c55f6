#include "library/KestFuzzyIndexController.h"

#include "base/Literals.h"
#include "library/MediaIndexFiles.h"
#include "platform/ChildProcess.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QSignalBlocker>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int shortestIntervalSeconds = 30;
constexpr std::chrono::milliseconds stopTime = 3s;

#ifdef Q_OS_WIN
constexpr QLatin1StringView indexerName("kest-indexer.exe");
#else
constexpr QLatin1StringView indexerName("kest-indexer");
#endif

bool isProgram(const QString &path)
{
    const QFileInfo file(path);
    return file.isFile() && file.isExecutable();
}

} // namespace

KestFuzzyIndexController::KestFuzzyIndexController(QObject *parent) : QObject(parent), m_process(new QProcess(this))
{
    endWithThisProgram(*m_process);
    connect(m_process, &QProcess::readyReadStandardOutput, this, &KestFuzzyIndexController::readLines);
    connect(m_process, &QProcess::readyReadStandardError, this, &KestFuzzyIndexController::readComplaints);
    connect(m_process, &QProcess::errorOccurred, this, [this] {
        if (m_successor.isEmpty())
            fail(u"Kest fuzzy index unavailable: %1"_s.arg(m_process->errorString()));
    });
    connect(m_process, &QProcess::finished, this, [this](int exitCode, QProcess::ExitStatus exit) {
        onFinished(exitCode == 0 && exit == QProcess::NormalExit);
    });
    m_killTimer.setSingleShot(true);
    connect(&m_killTimer, &QTimer::timeout, m_process, &QProcess::kill);
}

KestFuzzyIndexController::~KestFuzzyIndexController()
{
    stop();
}

void KestFuzzyIndexController::start(const QStringList &mediaRoots, const QString &outputFolder, int intervalSeconds)
{
    QStringList arguments{u"watch"_s, u"--out"_s, QDir::cleanPath(outputFolder), u"--interval-seconds"_s,
                          QString::number(std::max(intervalSeconds, shortestIntervalSeconds))};
    const qsizetype withoutRoots = arguments.size();
    for (const QString &root : mediaRoots) {
        if (!root.trimmed().isEmpty())
            arguments << u"--media-root"_s << QDir::cleanPath(root);
    }
    if (arguments.size() == withoutRoots || outputFolder.isEmpty())
        return;

    m_outputFolder = QDir::cleanPath(outputFolder);
    m_liveGeneration.clear();
    m_lineBuffer.clear();
    const QString program = findIndexer();
    if (program.isEmpty()) {
        stop();
        fail(u"Kest fuzzy index unavailable: kest-indexer not found"_s);
        return;
    }
    QDir().mkpath(m_outputFolder);
    if (m_process->state() == QProcess::Starting)
        m_process->waitForStarted(); // one that fails to start has no end to wait for
    m_statusText = u"Kest fuzzy index starting..."_s;
    if (!isRunning()) {
        m_process->start(program, arguments);
        return;
    }
    m_successor = QStringList{program} + arguments;
    m_process->terminate();
    m_killTimer.start(stopTime);
}

void KestFuzzyIndexController::onFinished(bool cleanly)
{
    m_killTimer.stop();
    if (const QStringList command = std::exchange(m_successor, {}); !command.isEmpty())
        m_process->start(command.first(), command.sliced(1));
    else if (!cleanly)
        fail(u"Kest fuzzy index stopped"_s);
}

void KestFuzzyIndexController::stop()
{
    m_successor.clear();
    m_killTimer.stop();
    if (!isRunning())
        return;
    const QSignalBlocker wanted(m_process); // an end that was asked for is no failure
    m_process->terminate();
    if (!m_process->waitForFinished(int(stopTime.count()))) {
        m_process->kill();
        m_process->waitForFinished(int(stopTime.count()));
    }
}

bool KestFuzzyIndexController::adoptExistingIndex(const QString &outputFolder)
{
    if (outputFolder.isEmpty())
        return false;
    m_outputFolder = QDir::cleanPath(outputFolder);
    m_liveGeneration.clear();
    return takeGeneration(u"Kest fuzzy index ready"_s);
}

bool KestFuzzyIndexController::isRunning() const
{
    return m_process->state() != QProcess::NotRunning;
}

QString KestFuzzyIndexController::liveGenerationPath() const
{
    return m_liveGeneration;
}

QString KestFuzzyIndexController::findIndexer()
{
    const QString chosen = qEnvironmentVariable("KEST_INDEXER_BIN").trimmed();
    if (!chosen.isEmpty() && isProgram(chosen))
        return chosen;
    QDir folder(QCoreApplication::applicationDirPath());
    if (const QString beside = folder.filePath(indexerName); isProgram(beside))
        return beside;
    // A source tree keeps an optimised indexer here.
    for (int parents = 0; parents <= 7; ++parents) {
        const QString built = folder.filePath(u"tools/kest-indexer/target/release/"_s + indexerName);
        if (isProgram(built))
            return built;
        if (!folder.cdUp())
            break;
    }
    return {};
}

void KestFuzzyIndexController::readLines()
{
    const QByteArray output = m_process->readAllStandardOutput();
    if (!m_successor.isEmpty())
        return;
    m_lineBuffer += output;
    for (qsizetype end = m_lineBuffer.indexOf('\n'); end >= 0; end = m_lineBuffer.indexOf('\n')) {
        const QByteArray line = m_lineBuffer.first(end).trimmed();
        m_lineBuffer.remove(0, end + 1);
        if (line.startsWith("UPDATED"))
            takeGeneration(u"Kest fuzzy index updated!"_s);
        else if (line == "FAILED")
            fail(u"Kest fuzzy index sweep failed"_s);
    }
}

/// A full pipe would stop the indexer, so every line is taken.
void KestFuzzyIndexController::readComplaints()
{
    constexpr QByteArrayView start = "kest-indexer: ", end = " cannot be read";
    m_process->setReadChannel(QProcess::StandardError);
    while (m_process->canReadLine()) {
        const QByteArray line = m_process->readLine().trimmed();
        if (line.startsWith(start) && line.endsWith(end) && m_successor.isEmpty() && m_tellLeftOut)
            m_tellLeftOut(QString::fromUtf8(line.sliced(start.size())));
    }
}

bool KestFuzzyIndexController::takeGeneration(const QString &statusWithoutManifest)
{
    const QString generation = readCurrentGeneration(m_outputFolder);
    if (generation.isEmpty() || !QFileInfo::exists(QDir(generation).filePath(u"keys.fst"_s)))
        return false;
    m_liveGeneration = generation;
    const QString summary = readIndexManifestSummary(generation);
    m_statusText = summary.isEmpty() ? statusWithoutManifest : summary;
    Q_EMIT updated(m_statusText);
    return true;
}

void KestFuzzyIndexController::fail(const QString &status)
{
    m_statusText = status;
    Q_EMIT unavailable(status);
}

} // namespace kest::qtquick
