#include "updates/UpdateEnvironment.h"

#include "base/Literals.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "updates/TestUpdate.h"

#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumTokenFileBytes = 64 << 10;

QString variable(const char *name)
{
    return qEnvironmentVariable(name).trimmed();
}

} // namespace

QString updateFeedHost()
{
    return QStringLiteral(KEST_UPDATE_FEED_HOST);
}

QUrl updateManifestUrl(const QString &channel)
{
    const QString given = variable("KEST_UPDATE_MANIFEST_URL");
    return QUrl(given.isEmpty() ? u"https://%1/updates/%2/kest-update.json"_s.arg(updateFeedHost(), channel) : given);
}

QString configuredAccessToken()
{
    const QString token = variable("KEST_UPDATE_ACCESS_TOKEN"), file = variable("KEST_UPDATE_ACCESS_TOKEN_FILE");
    if (!token.isEmpty() || file.isEmpty())
        return token;
    // Stores of secrets hand out links, so this one is followed. A pipe behind it would hang the window.
    return QString::fromUtf8(readWholeFile(QFileInfo(file).canonicalFilePath(), maximumTokenFileBytes).bytes).trimmed();
}

QString updateTestRoot()
{
    return variable("KEST_UPDATE_TEST_ROOT");
}

bool isManualUpdateTest()
{
    return qgetenv("KEST_UPDATE_TEST_READY_ONLY") == "1" && !qEnvironmentVariableIsEmpty("KEST_UPDATE_TEST_ROOT");
}

QString updateDownloadFolder(const QString &packageType)
{
    QString base = QStandardPaths::writableLocation(QStandardPaths::DownloadLocation);
    if (qEnvironmentVariableIsSet("KEST_UPDATE_CANARY_SMOKE"))
        base = isolatedDataRoot();
    if (packageType == testPackageType && !updateTestRoot().isEmpty())
        base = QDir(updateTestRoot()).absoluteFilePath(u"downloads"_s);
    if (base.isEmpty())
        base = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    return QDir(base).filePath(u"Kest Updates"_s);
}

} // namespace kest::qtquick
