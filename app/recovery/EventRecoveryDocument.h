#pragma once
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// The saved event as it lies on disk: where it is, what counts as one, and how it is read back.

struct EventRecoveryPaths
{
    QString recoveryFile;
    QString backupFile; ///< The good file before the last save.
    QString archivesFolder;
    QString sessionHistoryFolder;
};
/// An empty root means the application's own data folder.
EventRecoveryPaths eventRecoveryPaths(const QString &root);
/// Those of this run.
EventRecoveryPaths eventRecoveryPaths();

bool isValidEventRecoveryDocument(const QJsonObject &document);
/// A name that is too long for the document, cut so that it fits: one pasted page must not stop all saving.
QString storableSingerName(const QString &name);
/// The document as it is stored. In a file that no reader would accept, the oldest performances give way: a DJ who
/// never ends a show gets there after some years.
QByteArray eventFileContent(QJsonObject document);
/// Written by a newer program: never restored, never overwritten.
bool hasNewerSchema(const QJsonObject &document);
QString newerSchemaMessage();
QString protectedMessage();
/// Whether there is anything in it that a DJ would miss.
bool hasEventContent(const QJsonObject &document);

/// False leaves the document as it was.
bool readRecoveryDocumentFile(const QString &path, QJsonObject &document);

struct EventRecoveryRead
{
    bool ok = false;
    bool usedBackup = false;
    bool fileExists = false;
    bool newerSchema = false; ///< The first file is a newer program's, whatever was read.
    QJsonObject document;
};
EventRecoveryRead readEventRecovery(const EventRecoveryPaths &paths);

/// What to tell when there is nothing that can be restored.
struct RecoveryAvailability
{
    bool available = false;
    bool isProtected = false;
    QString message;
};
RecoveryAvailability eventRecoveryUnavailableMessage(bool fileExists);

} // namespace kest::qtquick
