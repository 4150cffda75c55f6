#include <QCoreApplication>
#include <QSslConfiguration>

namespace {

void trustTheTestFeed()
{
    QSslConfiguration configuration = QSslConfiguration::defaultConfiguration();
    if (!configuration.addCaCertificates(QStringLiteral(":/test/certificate.pem")))
        qFatal("The test feed's certificate is missing");
    QSslConfiguration::setDefaultConfiguration(configuration);
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(trustTheTestFeed)
