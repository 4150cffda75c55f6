#pragma once
#include <QQmlApplicationEngine>

namespace kest::qtquick {

/// The small window that shows what the start is busy with. Without its document every call does nothing.
class StartupSplash
{
public:
    StartupSplash();

    void show(const QString &stage, double progress);
    void setAnimationMode(const QString &mode);
    /// Lets the window close in its own time, and waits for it.
    void finish();

private:
    QObject *window() const;

    QQmlApplicationEngine m_engine;
};

} // namespace kest::qtquick
