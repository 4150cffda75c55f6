#pragma once
#include "base/Literals.h"

#include <QQmlIncubationController>
#include <QTimer>

namespace kest::qtquick {

/// Builds windows in the background in slices that leave the lyrics their frames. The engine's own way gives them a
/// third of a frame for each frame that is drawn, which takes many seconds where drawing is slow.
class SteadyIncubation : public QQmlIncubationController
{
public:
    SteadyIncubation()
    {
        m_slices.setInterval(1ms);
        m_slices.callOnTimeout([this] { incubateFor(20); });
    }

private:
    void incubatingObjectCountChanged(int count) override { count > 0 ? m_slices.start() : m_slices.stop(); }

    QTimer m_slices;
};

} // namespace kest::qtquick
