#pragma once
#include <QElapsedTimer>
#include <QHash>
#include <QPointer>
#include <QString>

class QQuickItem;

namespace kest::qtquick {

class KestQtQuickApp;

/// The named objects of the operator's window and of every other window that is open. A search walks thousands of them,
/// so what was found is kept as long as it lives, and what is missing is looked for a few times a second only.
class WindowObjects
{
public:
    explicit WindowObjects(const KestQtQuickApp &app) : m_app(app) {}

    /// Null while there is none.
    QObject *find(const QString &name);
    QQuickItem *item(const QString &name);
    bool isVisible(const QString &name);

private:
    void searchMissing();
    void offer(QObject *object);
    void walk(QQuickItem *item);

    const KestQtQuickApp &m_app;
    QHash<QString, QPointer<QObject>> m_objects;
    QElapsedTimer m_lastSearch;
    bool m_newNames = false;
};

} // namespace kest::qtquick
