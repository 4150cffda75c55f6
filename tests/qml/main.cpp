// Runs the document tests of this folder. The module's documents come from the program's own resources.
#include "base/Literals.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickStyle>
#include <QSettings>
#include <QTemporaryDir>
#include <QtQuickTest>

extern void qml_register_types_KestQtQuick();

class Setup : public QObject
{
    Q_OBJECT

public Q_SLOTS:
    void applicationAvailable()
    {
        QCoreApplication::setOrganizationName(u"Tallow Sound"_s);
        QCoreApplication::setOrganizationDomain(u"tallowsound.example"_s);
        QCoreApplication::setApplicationName(u"Kest Karaoke Tests"_s);
        QSettings::setDefaultFormat(QSettings::IniFormat);
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_settings.path());
        QQuickStyle::setStyle(u"Basic"_s);
        qml_register_types_KestQtQuick();
    }
    void qmlEngineAvailable(QQmlEngine *engine)
    {
        engine->addImportPath(u"qrc:/qt/qml"_s);
        QFile file(u":/themes/presets.json"_s);
        if (!file.open(QIODevice::ReadOnly))
            qFatal("no theme presets");
        const QVariantMap given{{"presets", QJsonDocument::fromJson(file.readAll()).object().toVariantMap()}};
        setContext(engine, "operatorState", given);
        setContext(engine, "layout", {});
        engine->rootContext()->setContextProperty(u"uiSmokeMode"_s, false);
    }

private:
    QTemporaryDir m_settings;

    /// Stands in for the program's context objects: StubOperatorState.qml, StubLayout.qml.
    static void setContext(QQmlEngine *engine, const QString &name, const QVariantMap &given)
    {
        const QString file = "/Stub" + name.left(1).toUpper() + name.mid(1) + ".qml";
        QQmlComponent component(engine, QUrl::fromLocalFile(QString::fromUtf8(KEST_QML_TESTS) + file));
        QObject *object = component.createWithInitialProperties(given);
        if (!object)
            qFatal("%s", qPrintable(component.errorString()));
        object->setParent(engine);
        engine->rootContext()->setContextProperty(name, object);
    }
};

QUICK_TEST_MAIN_WITH_SETUP(documents, Setup)
#include "main.moc"

#include "base/Literals.h"
