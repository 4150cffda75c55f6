#include "audience/AudienceScreens.h"

#include <QFileInfo>
#include <QImageReader>
#include <QUrl>

#include <algorithm>

namespace kest::qtquick {

QStringList audienceScreenLabels(const QList<AudienceScreenEntry> &screens)
{
    QStringList labels;
    for (const AudienceScreenEntry &screen : screens) {
        const int number = int(labels.size()) + 1;
        const QString name = screen.name.trimmed();
        labels.append(QStringLiteral("%1: %2 (%3 x %4)")
                          .arg(QString::number(number),
                               name.isEmpty() ? QStringLiteral("Display %1").arg(number) : name,
                               QString::number(screen.geometry.width()), QString::number(screen.geometry.height())));
    }
    return labels;
}

QPoint audienceScreenOrigin(const QList<AudienceScreenEntry> &screens, int index, const QRect &fallback)
{
    if (index >= 0 && index < screens.size())
        return screens[index].geometry.topLeft();
    return fallback.isValid() ? fallback.topLeft() : QPoint();
}

int limitAudienceScreenIndex(int index, int screenCount)
{
    return screenCount < 1 ? 0 : std::clamp(index, 0, screenCount - 1);
}

int nextAudienceScreenIndex(int index, int screenCount)
{
    return screenCount < 1 ? 0 : (limitAudienceScreenIndex(index, screenCount) + 1) % screenCount;
}

AudienceWindowChange showAudienceChange(int screenIndex, bool fullscreen, int screenCount)
{
    if (screenIndex == 0 && screenCount > 1)
        screenIndex = 1;
    else if (screenIndex < 0 || screenIndex >= screenCount)
        screenIndex = 0;
    return {screenIndex, true, fullscreen, QStringLiteral("Audience window visible")};
}

AudienceWindowChange hideAudienceChange(int screenIndex)
{
    return {screenIndex, false, false, QStringLiteral("Audience window hidden")};
}

AudienceWindowChange toggleAudienceChange(int screenIndex, bool visible, bool fullscreen)
{
    if (visible)
        return hideAudienceChange(screenIndex);
    return {screenIndex, true, fullscreen, QStringLiteral("Audience window visible")};
}

AudienceWindowChange audienceWindowToast(int screenIndex, bool fullscreen)
{
    return {screenIndex, true, !fullscreen,
            fullscreen ? QStringLiteral("Audience windowed") : QStringLiteral("Audience fullscreen")};
}

AudienceTonightItem buildAudienceTonightItem(bool visible, bool fullscreen, int screenIndex, const QStringList &labels,
                                             int screenCount)
{
    if (!visible)
        return {QStringLiteral("Hidden"), QStringLiteral("warn"), QStringLiteral("audience-show"),
                QStringLiteral("Show"), true};
    const bool isMissing = screenIndex < 0 || screenIndex >= screenCount;
    const bool isOnOperatorDisplay = screenCount > 1 && screenIndex == 0;
    QString place = QStringLiteral(" fallback");
    if (isMissing)
        place = QStringLiteral(" - display missing");
    else if (isOnOperatorDisplay)
        place = QStringLiteral(" - operator display");
    else if (screenCount > 1)
        place = QStringLiteral(" - ") + labels.value(screenIndex, QStringLiteral("Display"));
    return {(fullscreen ? QStringLiteral("Fullscreen") : QStringLiteral("Windowed")) + place,
            isMissing || isOnOperatorDisplay ? QStringLiteral("warn") : QStringLiteral("ok"),
            QStringLiteral("audience-settings"), QStringLiteral("Set"), isMissing};
}

QVariantMap inspectAudienceBackgroundImage(const QString &pathOrUrl)
{
    const QString text = pathOrUrl.trimmed();
    const QUrl url(text);
    const QFileInfo file(url.isLocalFile() ? url.toLocalFile() : text);
    const QString path = file.absoluteFilePath();
    QImageReader image(path);
    image.setDecideFormatFromContent(true);
    const bool isPicture =
        file.isFile() && !file.isSymLink() && !file.isShortcut() && file.isReadable() && image.canRead();
    return {{QStringLiteral("valid"), isPicture}, {QStringLiteral("path"), path}};
}

} // namespace kest::qtquick
