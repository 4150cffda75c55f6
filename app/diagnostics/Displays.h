#pragma once
#include <QList>
#include <QRect>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The screens as they are now, in the toolkit's order. Numbers shown to the operator begin at 1.
struct DisplayInfo
{
    int index = 0;
    QString name;
    bool primary = false;
    QRect geometry;
    QRect availableGeometry;
};
using DisplayInfoList = QList<DisplayInfo>;

DisplayInfoList listDisplays();
QStringList dialogScreenNames(const DisplayInfoList &displays);
QVariantList dialogScreenRows(const DisplayInfoList &displays);

/// The usable area of a screen; of the primary one when there is no such screen.
QRect screenGeometry(int position);

} // namespace kest::qtquick
