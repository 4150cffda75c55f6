#include "operator/OperatorEventFilter.h"

#include "base/Features.h"
#include "desk/OperatorWindows.h"
#include "hotkeys/ActionKeys.h"
#include "profiles/DjProfiles.h"
#include "sound/Effects.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QTimer>
#include <QWindow>

namespace kest::qtquick {

namespace {

/// A file manager deletes what it believes was moved, and goes by what it was told before the drop. A drop area cannot
/// see to that by itself: its answer is lost where another lies over it.
void askForACopy(QDropEvent &drag)
{
    if (drag.mimeData() && drag.mimeData()->hasUrls())
        drag.setDropAction(Qt::CopyAction);
}

} // namespace

bool OperatorEventFilter::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Close:
    case QEvent::Hide:
        return keepLoginOpen(watched, *event);
    case QEvent::ShortcutOverride: // which a shortcut follows
    case QEvent::KeyPress:
    case QEvent::KeyRelease: // of a held key too, as X11 does not mark its first repeats
        return takeKey(static_cast<QKeyEvent &>(*event));
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::Drop:
        askForACopy(static_cast<QDropEvent &>(*event));
        return false;
    default:
        return false;
    }
}

/// Nobody gets past the choice of a DJ profile by closing its window.
bool OperatorEventFilter::keepLoginOpen(QObject *watched, QEvent &event)
{
    auto *window = qobject_cast<QWindow *>(watched);
    if (!window || !m_features.profiles->startupProfileSelectionRequired() ||
        window->objectName() != QLatin1String("profileLoginPanel"))
        return false;
    if (event.type() == QEvent::Close) {
        event.ignore();
        window->raise();
        window->requestActivate();
    } else {
        QTimer::singleShot(0, window, [this, window] {
            if (!m_features.profiles->startupProfileSelectionRequired()) // chosen meanwhile
                return;
            window->show();
            window->raise();
            window->requestActivate();
        });
    }
    return true;
}

bool OperatorEventFilter::takeKey(QKeyEvent &event)
{
    if (m_features.windows->withholdKey(event)) {
        event.accept();
        return true;
    }
    if (event.type() != QEvent::KeyPress)
        return false;
    if (m_features.profiles->startupProfileSelectionRequired() && event.key() == Qt::Key_Escape &&
        !event.isAutoRepeat()) {
        if (QWindow *window = QGuiApplication::modalWindow()) {
            window->raise();
            window->requestActivate();
        }
    } else if (!m_features.actionKeys->handleKey(event) && !takeEffectKey(event)) {
        return false;
    }
    event.accept();
    return true;
}

/// Tempo and patterns are tapped while the eyes are on the singer.
bool OperatorEventFilter::takeEffectKey(const QKeyEvent &event)
{
    if (event.isAutoRepeat())
        return false;
    Effects &effects = *m_features.effects;
    const bool isEscape = event.key() == Qt::Key_Escape;
    if (effects.effectsTapOverrideActive() && isEscape) {
        effects.resetEffectsTapTempo();
        return true;
    }
    if (effects.effectsTapOverrideActive() && event.key() == Qt::Key_Control) {
        effects.tapEffectsTempo();
        return true;
    }
    if (effects.armedEffectPattern().isEmpty())
        return false;
    switch (event.key()) {
    case Qt::Key_Escape:
        effects.clearEffectPattern();
        return true;
    case Qt::Key_Enter:
    case Qt::Key_Return:
    case Qt::Key_Space:
        effects.tapArmedEffectPattern();
        return true;
    default:
        return false;
    }
}

} // namespace kest::qtquick
