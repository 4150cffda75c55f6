#include <QGuiApplication>
#include <QQmlApplicationEngine>

extern void qml_register_types_KestQtQuick();

int main(int argc, char **argv)
{
    QGuiApplication application(argc, argv);
    qml_register_types_KestQtQuick();
    QQmlApplicationEngine engine;
    engine.load(QUrl(QStringLiteral("qrc:/qt/qml/KestQtQuick/qml/Main.qml")));
    return engine.rootObjects().isEmpty() ? 1 : application.exec();
}
