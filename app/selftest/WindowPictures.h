#pragma once
#include <QImage>
#include <QString>
#include <QThreadPool>

class QQuickWindow;

namespace kest::qtquick {

/// Takes pictures of windows and saves them in the background: encoding would hold up the program that is being judged.
class WindowPictures
{
public:
    WindowPictures();

    /// Null without a window, and nothing is saved then.
    QImage take(QQuickWindow *window, const QString &path);
    void waitUntilSaved() { m_encoder.waitForDone(); }

private:
    QThreadPool m_encoder;
};

} // namespace kest::qtquick
