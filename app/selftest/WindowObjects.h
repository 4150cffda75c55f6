#pragma once
#include <QElapsedTimer>
#include <QHash>
#include <QPointer>
#include <QString>

class QQuickItem;
class QQuickWindow;

namespace kest::qtquick {

class KestQtQuickApp;

/// The named objects of the operator's window and of every other window that is open. A search walks thousands of them,
/// so what was found is kept as long as it lives, and what is missing is looked for a few times a second only.
class WindowObjects
{
public:
    explicit WindowObjects(const KestQtQuickApp &app) : m_app(app) {}

    /// The first of that name, shown or not. Null while there is none.
    QObject *find(const QString &name);
    QQuickItem *item(const QString &name);
    bool isVisible(const QString &name);
    /// The first of that name that is on screen, where a panel and its window hold one each. Null while none is.
    QObject *shown(const QString &name);

private:
    QObject *firstThat(const QString &name, bool (*suits)(const QObject &));
    void search();
    void offer(QObject *object);
    void walk(QQuickItem *item);

    const KestQtQuickApp &m_app;
    QHash<QString, QList<QPointer<QObject>>> m_objects; ///< Of every name that was asked for.
    QElapsedTimer m_lastSearch;
};

/// The open window of that title, or null.
QQuickWindow *openWindowTitled(const QString &title);
QQuickWindow *topLevelWindowNamed(const QString &objectName);

} // namespace kest::qtquick
