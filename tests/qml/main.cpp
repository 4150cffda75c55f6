// Runs the document tests of this folder. The module's documents come from the program's own resources.
#include "AppTest.h"
#include "operator/KestQtQuickOperatorState.h"

#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickStyle>
#include <QtQuickTest>

#include <memory>

extern void qml_register_types_KestQtQuick();

class Setup : public QObject
{
    Q_OBJECT

public Q_SLOTS:
    void applicationAvailable()
    {
        kest::test::leaveTheUserAlone(m_home);
        QCoreApplication::setOrganizationDomain(u"tallowsound.example"_s);
        QQuickStyle::setStyle(u"Basic"_s);
        qml_register_types_KestQtQuick();
    }
    void qmlEngineAvailable(QQmlEngine *engine)
    {
        engine->addImportPath(u"qrc:/qt/qml"_s);
        m_look = std::make_unique<kest::qtquick::KestQtQuickOperatorState>();
        m_look->beginShutdown(); // it only lends its colours, and must not hear the keys
        setContext(engine, "operatorState", {{"look", QVariant::fromValue<QObject *>(m_look.get())}});
        setContext(engine, "layout", {});
        engine->rootContext()->setContextProperty(u"uiSmokeMode"_s, false);
    }

    void cleanupTestCase() { m_look.reset(); }

private:
    QTemporaryDir m_home;
    std::unique_ptr<kest::qtquick::KestQtQuickOperatorState> m_look;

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
