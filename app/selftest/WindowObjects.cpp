#include "selftest/WindowObjects.h"

#include "shell/KestQtQuickApp.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

/// An item of a closed window still calls itself visible.
bool isOnScreen(const QObject &object)
{
    if (const auto *item = qobject_cast<const QQuickItem *>(&object))
        return item->isVisible() && item->window() && item->window()->isVisible();
    return object.property("visible").toBool();
}

template <typename Test>
QQuickWindow *firstWindowThat(Test suits)
{
    for (QWindow *window : QGuiApplication::topLevelWindows()) {
        if (auto *quick = qobject_cast<QQuickWindow *>(window); quick && suits(*quick))
            return quick;
    }
    return nullptr;
}

} // namespace

QQuickWindow *openWindowTitled(const QString &title)
{
    return firstWindowThat([&](const QWindow &window) { return window.isVisible() && window.title() == title; });
}

QQuickWindow *topLevelWindowNamed(const QString &objectName)
{
    return firstWindowThat([&](const QWindow &window) { return window.objectName() == objectName; });
}

QObject *WindowObjects::find(const QString &name)
{
    return firstThat(name, [](const QObject &) { return true; });
}

QObject *WindowObjects::shown(const QString &name)
{
    return firstThat(name, isOnScreen);
}

QObject *WindowObjects::firstThat(const QString &name, bool (*suits)(const QObject &))
{
    const auto known = [&]() -> QObject * {
        for (const QPointer<QObject> &object : std::as_const(m_objects[name])) {
            if (object && object->objectName() == name && suits(*object)) // rows of a list are reused for other rows
                return object;
        }
        return nullptr;
    };
    const bool isNewName = !m_objects.contains(name);
    if (QObject *object = known())
        return object;
    if (!isNewName && !m_lastSearch.hasExpired(250))
        return nullptr;
    search();
    return known();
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
void WindowObjects::search()
{
    for (auto &objects : m_objects)
        objects.clear();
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
    if (wanted != m_objects.end() && !wanted->contains(object))
        wanted->append(object);
}

void WindowObjects::walk(QQuickItem *item)
{
    offer(item);
    for (QQuickItem *child : item->childItems())
        walk(child);
}

} // namespace kest::qtquick
