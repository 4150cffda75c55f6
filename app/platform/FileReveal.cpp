#include "platform/FileReveal.h"

#include "kest_core.h"
#include "platform/DriveAccess.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDesktopServices>
#include <QFileInfo>
#include <QProcess>
#include <QProcessEnvironment>
#include <QUrl>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace kest::qtquick {

bool hasMediaType(const QFileInfo &file)
{
    const QByteArray suffix = file.suffix().toLower().toUtf8();
    for (int i = 0; i < kest_media_extension_count(); ++i) {
        if (suffix == kest_queue_media_extension(uint64_t(i)))
            return true;
    }
    return false;
}

bool isMediaFile(const QFileInfo &file)
{
    return hasMediaType(file) && file.isFile();
}

QStringList revealLocations(const QStringList &mediaPaths)
{
    QStringList folders;
    for (const QString &path : mediaPaths)
        folders.append(QFileInfo(path).absolutePath());
    QStringList locations = askDriveBriefly(folders, [mediaPaths] {
        QStringList found;
        for (const QString &path : mediaPaths) {
            const QFileInfo file(path);
            found.append(file.isDir() || isMediaFile(file) ? file.absoluteFilePath() : file.absolutePath());
        }
        return found;
    });
    locations.removeDuplicates();
    return locations;
}

bool openOnDesktop(const QString &path)
{
    const QUrl url = QUrl::fromLocalFile(path);
#ifdef Q_OS_LINUX
    // Without the desktop's opener Qt would start any browser that it finds, and call that a success.
    QProcess opener;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    // Meant for this program alone: others that are made with Qt would play nothing, and draw their icons coarsely.
    for (const QString &own :
         {u"QT_MEDIA_BACKEND"_s, u"QT_FFMPEG_PROTOCOL_WHITELIST"_s, u"QT_HIGHDPI_DISABLE_2X_IMAGE_LOADING"_s})
        environment.remove(own);
    opener.setProcessEnvironment(environment);
    opener.setProgram(u"xdg-open"_s);
    opener.setArguments({url.toString(QUrl::FullyEncoded)});
    return opener.startDetached();
#else
    return QDesktopServices::openUrl(url);
#endif
}

namespace {

void showLocations(const QStringList &paths, QObject *context, std::function<void(bool opened)> done)
{
    const auto openOneByOne = [paths, done] {
        bool opened = false;
        for (const QString &path : paths)
            opened |= openOnDesktop(path);
        done(opened);
    };
    const QDBusConnection desktop = QDBusConnection::sessionBus();
    if (!desktop.isConnected()) { // a call would never be answered
        QMetaObject::invokeMethod(context, openOneByOne, Qt::QueuedConnection);
        return;
    }
    const bool folders = askDriveBriefly(true, [paths] {
        return std::ranges::all_of(paths, [](const QString &path) { return QFileInfo(path).isDir(); });
    });
    QStringList urls;
    for (const QString &path : paths)
        urls.append(QUrl::fromLocalFile(path).toString(QUrl::FullyEncoded));
    QDBusMessage call =
        QDBusMessage::createMethodCall(u"org.freedesktop.FileManager1"_s, u"/org/freedesktop/FileManager1"_s,
                                       u"org.freedesktop.FileManager1"_s, folders ? u"ShowFolders"_s : u"ShowItems"_s);
    call << urls << QString();
    auto *answer = new QDBusPendingCallWatcher(desktop.asyncCall(call), context);
    QObject::connect(answer, &QDBusPendingCallWatcher::finished, context, [answer, openOneByOne, done] {
        answer->deleteLater();
        answer->isError() ? openOneByOne() : done(true);
    });
}

} // namespace

void showInFileManager(const QStringList &files, QObject *context, std::function<void(bool opened)> done)
{
    showLocations(revealLocations(files), context, std::move(done)); // a file that is gone has a folder at least
}

void showFolderInFileManager(const QString &folder, QObject *context, std::function<void(bool opened)> done)
{
    const QString location = askDriveBriefly(folder, [folder] {
        const QFileInfo file(folder);
        return file.isDir() ? file.absoluteFilePath() : file.absolutePath();
    });
    showLocations({location}, context, std::move(done));
}

} // namespace kest::qtquick
