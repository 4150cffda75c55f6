#pragma once
#include <QString>
#include <QUrl>

namespace kest::qtquick {

/// What the build and the environment say about updates. Each call looks anew.

QString updateFeedHost();
QUrl updateManifestUrl(const QString &channel);

/// The private channel's token from its variable, else from its file; empty when there is none.
QString configuredAccessToken();

/// Where the update system's own test may write; empty outside such a test.
QString updateTestRoot();
/// The operator tries the review by hand: even the test package is only downloaded.
bool isManualUpdateTest();

QString updateDownloadFolder(const QString &packageType);

} // namespace kest::qtquick
