#pragma once
#include <QList>
#include <QPoint>
#include <QRect>
#include <QString>
#include <QStringList>
#include <QVariant>

#include <optional>

namespace kest::qtquick {

/// A screen that the audience window can use.
struct AudienceScreenEntry
{
    QString name;
    QRect geometry; ///< In the coordinates of all screens together.
};

QStringList audienceScreenLabels(const QList<AudienceScreenEntry> &screens);
/// The corner of the screen; of the fallback when there is no such screen.
QPoint audienceScreenOrigin(const QList<AudienceScreenEntry> &screens, int index, const QRect &fallback);

int limitAudienceScreenIndex(int index, int screenCount);
int nextAudienceScreenIndex(int index, int screenCount);

/// The audience window after a command.
struct AudienceWindowChange
{
    int screenIndex = 0;
    bool visible = false;
    bool fullscreen = false;
    QString statusText;
};
/// With several screens the window keeps off the first, which is the operator's.
AudienceWindowChange showAudienceChange(int screenIndex, bool fullscreen, int screenCount);
AudienceWindowChange hideAudienceChange(int screenIndex);
AudienceWindowChange toggleAudienceChange(int screenIndex, bool visible, bool fullscreen);
/// Between window and full screen; a hidden window shows.
AudienceWindowChange audienceWindowToast(int screenIndex, bool fullscreen);

/// Whether the room can see something, as the Tonight bar says it.
struct AudienceTonightItem
{
    QString value;
    QString state;  ///< "ok" or "warn".
    QString target; ///< Also where the button leads.
    QString fixLabel;
    bool fixVisible = false;
};
AudienceTonightItem buildAudienceTonightItem(bool visible, bool fullscreen, int screenIndex, const QStringList &labels,
                                             int screenCount);

/// The absolute path, when it is a picture. A link is refused: it could be pointed elsewhere later.
std::optional<QString> inspectAudienceBackgroundImage(const QString &pathOrUrl);

} // namespace kest::qtquick
