#include "diagnostics/Displays.h"

#include <QGuiApplication>
#include <QScreen>

namespace kest::qtquick {

namespace {

QRect usableArea(const QScreen &screen)
{
    return screen.availableGeometry().isValid() ? screen.availableGeometry() : screen.geometry();
}

} // namespace

DisplayInfoList listDisplays()
{
    DisplayInfoList displays;
    const auto screens = QGuiApplication::screens();
    for (int index = 0; index < screens.size(); ++index) {
        const QScreen &screen = *screens[index];
        const QString name = screen.name().trimmed();
        displays.append({index, name.isEmpty() ? QStringLiteral("Monitor %1").arg(index + 1) : name,
                         &screen == QGuiApplication::primaryScreen(), screen.geometry(), usableArea(screen)});
    }
    return displays;
}

QStringList dialogScreenNames(const DisplayInfoList &displays)
{
    QStringList names;
    for (const DisplayInfo &display : displays)
        names.append(QStringLiteral("[%1] - %2  %3x%4")
                         .arg(QString::number(display.index + 1), display.name,
                              QString::number(display.geometry.width()), QString::number(display.geometry.height())));
    return names;
}

QVariantList dialogScreenRows(const DisplayInfoList &displays)
{
    QVariantList rows;
    for (const DisplayInfo &display : displays)
        rows.append(QVariantMap{{QStringLiteral("number"), display.index + 1},
                                {QStringLiteral("name"), display.name},
                                {QStringLiteral("primary"), display.primary},
                                {QStringLiteral("x"), display.geometry.x()},
                                {QStringLiteral("y"), display.geometry.y()},
                                {QStringLiteral("width"), display.geometry.width()},
                                {QStringLiteral("height"), display.geometry.height()},
                                {QStringLiteral("availableX"), display.availableGeometry.x()},
                                {QStringLiteral("availableY"), display.availableGeometry.y()},
                                {QStringLiteral("availableWidth"), display.availableGeometry.width()},
                                {QStringLiteral("availableHeight"), display.availableGeometry.height()}});
    return rows;
}

QRect screenGeometry(int position)
{
    const auto screens = QGuiApplication::screens();
    const QScreen *screen = screens.value(position, QGuiApplication::primaryScreen());
    return screen ? usableArea(*screen) : QRect(0, 0, 0, 0);
}

} // namespace kest::qtquick
