// Runs the document tests of this folder. The module's documents come from the program's own resources.
#include <QQmlEngine>
#include <QQuickStyle>
#include <QtQuickTest>

extern void qml_register_types_KestQtQuick();

class Setup : public QObject
{
    Q_OBJECT

public Q_SLOTS:
    void applicationAvailable()
    {
        QQuickStyle::setStyle(QStringLiteral("Basic"));
        qml_register_types_KestQtQuick();
    }
    void qmlEngineAvailable(QQmlEngine *engine) { engine->addImportPath(QStringLiteral("qrc:/qt/qml")); }
};

QUICK_TEST_MAIN_WITH_SETUP(documents, Setup)
#include "main.moc"
