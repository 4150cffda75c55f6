#include "updates/TestUpdate.h"

#include "base/Literals.h"
#include "platform/SafeFiles.h"
#include "updates/UpdateRecords.h"

#include <QDateTime>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>

#include <cmath>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumPackageBytes = 64 << 10;
constexpr qsizetype maximumNumbers = 256;
constexpr double largestNumber = 1'000'000;

bool holdsBoundedIntegers(const QJsonDocument &package, QString *error)
{
    if (!package.isArray())
        return refuseWith(error, u"Test payload must be a JSON array"_s);
    const QJsonArray numbers = package.array();
    if (numbers.isEmpty() || numbers.size() > maximumNumbers)
        return refuseWith(error, u"Test payload must contain 1 to 256 numbers"_s);
    for (const QJsonValue value : numbers) {
        if (!value.isDouble())
            return refuseWith(error, u"Test payload values must be integers"_s);
        if (const double number = value.toDouble(); std::abs(number) > largestNumber || number != std::trunc(number))
            return refuseWith(error, u"Test payload values must be bounded integers"_s);
    }
    return true;
}

} // namespace

bool installTestUpdate(const QString &downloadedPath, const QString &testRoot, const QString &version,
                       const QString &sha256, QString *installedPath, QString *error)
{
    clearError(error);
    if (installedPath)
        installedPath->clear();
    if (testRoot.trimmed().isEmpty())
        return refuseWith(error, u"KEST_UPDATE_TEST_ROOT is not set"_s);
    const FileContent content = readWholeFile(downloadedPath, maximumPackageBytes);
    if (content.state == FileContent::TooLarge)
        return refuseWith(error, u"Test payload exceeds 64 KiB"_s);
    if (content.state != FileContent::Read)
        return refuseWith(error, u"Could not read the downloaded test payload"_s);
    const QJsonDocument package = QJsonDocument::fromJson(content.bytes);
    if (!holdsBoundedIntegers(package, error))
        return false;

    const QDir root(QDir::cleanPath(QDir(testRoot).absolutePath()));
    if (!root.mkpath(u"installed"_s) || !root.mkpath(u"receipts"_s))
        return refuseWith(error, u"Could not create the test install folders"_s);
    const QString installed = root.filePath(u"installed/update-test-numbers.json"_s);
    if (!replaceWholeFile(installed, content.bytes))
        return refuseWith(error, u"Could not atomically install the test payload"_s);
    const QJsonObject receipt{{u"installedAt"_s, QDateTime::currentDateTimeUtc().toString(Qt::ISODate)},
                              {u"installedPath"_s, installed},
                              {u"numberCount"_s, package.array().size()},
                              {u"packageType"_s, testPackageType},
                              {u"schemaVersion"_s, 1},
                              {u"sha256"_s, sha256},
                              {u"version"_s, version}};
    if (!replaceWholeFile(root.filePath(u"receipts/update-test-numbers.json"_s), QJsonDocument(receipt).toJson())) {
        QFile::remove(installed);
        return refuseWith(error, u"Could not write the test install receipt"_s);
    }
    if (installedPath)
        *installedPath = installed;
    return true;
}

} // namespace kest::qtquick
