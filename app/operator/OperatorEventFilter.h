#pragma once
#include <QObject>

class QKeyEvent;

namespace kest::qtquick {

struct Features;

/// Sees every event of the program first: keeps the profile login in front and picks the keys that mean something
/// wherever the cursor stands. All others go on to the windows.
class OperatorEventFilter : public QObject
{
public:
    explicit OperatorEventFilter(Features &features) : m_features(features) {}

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool keepLoginOpen(QObject *watched, QEvent &event);
    bool takeKey(QKeyEvent &event);
    bool takeEffectKey(const QKeyEvent &event);

    Features &m_features;
};

} // namespace kest::qtquick
