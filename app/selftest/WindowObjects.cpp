#include "selftest/WindowObjects.h"

#include "shell/KestQtQuickApp.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

QObject *WindowObjects::find(const QString &name)
{
    const auto known = m_objects.find(name);
    if (known == m_objects.end()) {
        m_objects.insert(name, nullptr);
        m_newNames = true;
    } else if (*known && (*known)->objectName() == name) { // rows of a list are reused for other rows
        return *known;
    } else {
        *known = nullptr;
    }
    if (m_newNames || !m_lastSearch.isValid() || m_lastSearch.hasExpired(250))
        searchMissing();
    return m_objects.value(name);
}

QQuickItem *WindowObjects::item(const QString &name)
{
    return qobject_cast<QQuickItem *>(find(name));
}

bool WindowObjects::isVisible(const QString &name)
{
    const QQuickItem *found = item(name);
    return found && found->isVisible();
}

/// What is on screen comes first: items by their place in the window, then whatever else belongs to it.
void WindowObjects::searchMissing()
{
    m_newNames = false;
    QObject *root = m_app.operatorWindow();
    if (const auto *window = qobject_cast<QQuickWindow *>(root))
        walk(window->contentItem());
    for (QWindow *other : QGuiApplication::topLevelWindows()) {
        if (const auto *window = qobject_cast<QQuickWindow *>(other); window && other != root)
            walk(window->contentItem());
    }
    if (root) {
        for (QObject *object : root->findChildren<QObject *>())
            offer(object);
    }
    m_lastSearch.start();
}

void WindowObjects::offer(QObject *object)
{
    const QString name = object->objectName();
    if (name.isEmpty())
        return;
    const auto wanted = m_objects.find(name);
    if (wanted != m_objects.end() && !*wanted)
        *wanted = object;
}

void WindowObjects::walk(QQuickItem *item)
{
    offer(item);
    for (QQuickItem *child : item->childItems())
        walk(child);
}

} // namespace kest::qtquick
