#include "appearance/SkinColors.h"

#include "appearance/ColorRules.h"
#include "base/Literals.h"

namespace kest::qtquick {

QString SkinColors::role(const char *name, const char *whenUnset) const
{
    return m_roles.value(QLatin1StringView(name), QString::fromLatin1(whenUnset)).toString();
}

QString SkinColors::sunkenSurface(const QString &appearanceMode) const
{
    const bool light =
        appearanceMode == u"light" || (appearanceMode == u"system" && relativeLuminance(QColor(canvas())) >= 0.179);
    return mixHexColors(canvas(), light ? u"#000000"_s : u"#FFFFFF"_s, 0.18);
}

QVariantMap SkinColors::statusColors() const
{
    static const std::pair<const char *, const char *> roles[] = {{"success", "success"},
                                                                  {"warning", "warning"},
                                                                  {"error", "danger"},
                                                                  {"away", "warning"},
                                                                  {"ready", "success"},
                                                                  {"live", "success"},
                                                                  {"paused", "warning"},
                                                                  {"skipped", "textSecondary"},
                                                                  {"offline", "textSecondary"},
                                                                  {"next", "accent"},
                                                                  {"info", "accent"},
                                                                  {"sessionSingers", "accent"},
                                                                  {"sessionSongsPlayed", "success"},
                                                                  {"sessionStart", "accent"},
                                                                  {"sessionEnd", "textSecondary"},
                                                                  {"sessionLive", "success"},
                                                                  {"sessionSearch", "warning"},
                                                                  {"auditAdded", "accent"},
                                                                  {"auditLoaded", "accent"},
                                                                  {"auditQueued", "warning"},
                                                                  {"auditRecorded", "success"}};
    QVariantMap colors;
    for (const auto &[status, role] : roles)
        colors.insert(QString::fromLatin1(status), m_roles.value(QString::fromLatin1(role)));
    return colors;
}

QString SkinColors::readableText(const QString &preferred) const
{
    return readableColorAgainst(QColor(preferred),
                                {QColor(canvas()), QColor(surface()), QColor(raised()), QColor(selection())}, 5.15)
        .name();
}

QPalette SkinColors::palette(const QString &accentColor) const
{
    QPalette palette;
    const std::pair<QPalette::ColorRole, QString> colors[] = {
        {QPalette::Window, canvas()},
        {QPalette::WindowText, textPrimary()},
        {QPalette::Base, surface()},
        {QPalette::AlternateBase, raised()},
        {QPalette::Text, textPrimary()},
        {QPalette::PlaceholderText, textSecondary()},
        {QPalette::Button, raised()},
        {QPalette::ButtonText, textPrimary()},
        {QPalette::Highlight, selection()},
        {QPalette::HighlightedText, textPrimary()},
        {QPalette::Mid, border()},
        {QPalette::Dark, border()},
        {QPalette::Link, readableColorAgainst(QColor(accentColor), {QColor(surface())}, 5.15).name()}};
    for (const auto &[role, color] : colors)
        palette.setBrush(QPalette::All, role, QColor(color));
    return palette;
}

} // namespace kest::qtquick
