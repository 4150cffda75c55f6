#include "diagnostics/Displays.h"

#include "base/Literals.h"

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
        displays.append({index, name.isEmpty() ? u"Monitor %1"_s.arg(index + 1) : name,
                         &screen == QGuiApplication::primaryScreen(), screen.geometry(), usableArea(screen)});
    }
    return displays;
}

QStringList dialogScreenNames(const DisplayInfoList &displays)
{
    QStringList names;
    for (const DisplayInfo &display : displays)
        names.append(u"[%1] - %2  %3x%4"_s.arg(QString::number(display.index + 1), display.name,
                                               QString::number(display.geometry.width()),
                                               QString::number(display.geometry.height())));
    return names;
}

QVariantList dialogScreenRows(const DisplayInfoList &displays)
{
    QVariantList rows;
    for (const DisplayInfo &display : displays)
        rows.append(QVariantMap{{u"number"_s, display.index + 1},
                                {u"name"_s, display.name},
                                {u"primary"_s, display.primary},
                                {u"x"_s, display.geometry.x()},
                                {u"y"_s, display.geometry.y()},
                                {u"width"_s, display.geometry.width()},
                                {u"height"_s, display.geometry.height()},
                                {u"availableX"_s, display.availableGeometry.x()},
                                {u"availableY"_s, display.availableGeometry.y()},
                                {u"availableWidth"_s, display.availableGeometry.width()},
                                {u"availableHeight"_s, display.availableGeometry.height()}});
    return rows;
}

QRect screenGeometry(int position)
{
    const auto screens = QGuiApplication::screens();
    const QScreen *screen = screens.value(position, QGuiApplication::primaryScreen());
    return screen ? usableArea(*screen) : QRect(0, 0, 0, 0);
}

} // namespace kest::qtquick
