#include "audience/AudienceScreens.h"

#include "base/Literals.h"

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
        labels.append(u"%1: %2 (%3 x %4)"_s.arg(
            QString::number(number), name.isEmpty() ? u"Display %1"_s.arg(number) : name,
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
    return {screenIndex, true, fullscreen, u"Audience window visible"_s};
}

AudienceWindowChange hideAudienceChange(int screenIndex)
{
    return {screenIndex, false, false, u"Audience window hidden"_s};
}

AudienceWindowChange toggleAudienceChange(int screenIndex, bool visible, bool fullscreen)
{
    if (visible)
        return hideAudienceChange(screenIndex);
    return {screenIndex, true, fullscreen, u"Audience window visible"_s};
}

AudienceWindowChange audienceWindowToast(int screenIndex, bool fullscreen)
{
    return {screenIndex, true, !fullscreen, fullscreen ? u"Audience windowed"_s : u"Audience fullscreen"_s};
}

AudienceTonightItem buildAudienceTonightItem(bool visible, bool fullscreen, int screenIndex, const QStringList &labels,
                                             int screenCount)
{
    if (!visible)
        return {u"Hidden"_s, u"warn"_s, u"audience-show"_s, u"Show"_s, true};
    const bool isMissing = screenIndex < 0 || screenIndex >= screenCount;
    const bool isOnOperatorDisplay = screenCount > 1 && screenIndex == 0;
    QString place = u" fallback"_s;
    if (isMissing)
        place = u" - display missing"_s;
    else if (isOnOperatorDisplay)
        place = u" - operator display"_s;
    else if (screenCount > 1)
        place = u" - "_s + labels.value(screenIndex, u"Display"_s);
    return {(fullscreen ? u"Fullscreen"_s : u"Windowed"_s) + place,
            isMissing || isOnOperatorDisplay ? u"warn"_s : u"ok"_s, u"audience-settings"_s, u"Set"_s, isMissing};
}

std::optional<QString> inspectAudienceBackgroundImage(const QString &pathOrUrl)
{
    const QString text = pathOrUrl.trimmed();
    const QUrl url(text);
    const QFileInfo file(url.isLocalFile() ? url.toLocalFile() : text);
    const QString path = file.absoluteFilePath();
    QImageReader image(path);
    image.setDecideFormatFromContent(true);
    const bool isPicture =
        file.isFile() && !file.isSymLink() && !file.isShortcut() && file.isReadable() && image.canRead();
    return isPicture ? std::optional(path) : std::nullopt;
}

} // namespace kest::qtquick
