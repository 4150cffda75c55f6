#pragma once
#include <QPalette>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The colours that the operator's window is painted with, by role.
class SkinColors
{
public:
    SkinColors() = default;
    explicit SkinColors(QVariantMap roles) : m_roles(std::move(roles)) {}
    const QVariantMap &roles() const { return m_roles; }

    QString canvas() const { return role("canvas", "#15171B"); }
    QString surface() const { return role("surface", "#1B1D22"); }
    QString raised() const { return role("raised", "#23262D"); }
    QString selection() const { return role("selectionSurface", "#252D3A"); }
    QString border() const { return role("border", "#363B44"); }
    QString textPrimary() const { return role("textPrimary", "#F4F5F7"); }
    QString textSecondary() const { return role("textSecondary", "#AEB5BF"); }
    QString sunkenSurface(const QString &appearanceMode) const;
    /// What tells the states of singers, songs and sessions apart.
    QVariantMap statusColors() const;
    /// The colour, or the nearest that can be read on each of the window's surfaces.
    QString readableText(const QString &preferred) const;
    /// For controls that no document of ours paints.
    QPalette palette(const QString &accentColor) const;

private:
    QString role(const char *name, const char *whenUnset) const;

    QVariantMap m_roles;
};

} // namespace kest::qtquick
