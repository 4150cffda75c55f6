#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// Keyboards whose function row sends other keys.
class ActionKeys : public Feature
{
public:
    using Feature::Feature;

    bool actionKeyCalibrationVisible() const { return m_actionKeyCalibrationVisible; }
    QString actionKeyCalibrationSequence() const { return m_actionKeyCalibrationSequence; }
    QString actionKeyCalibrationLabel() const { return m_actionKeyCalibrationLabel; }
    bool actionKeyLearningVisible() const { return m_actionKeyLearningVisible; }
    QString actionKeyLearningTarget() const { return m_actionKeyLearningTarget; }
    QString actionKeyLearningProgress() const { return m_actionKeyLearningProgress; }
    int actionKeyAliasCount() const { return m_actionKeyAliasCount; }

    QStringList functionKeyCalibrationChoices();
    void assignActionKeyAlias(const QString &functionKey, bool remember);
    void dismissActionKeyCalibration();
    void startActionKeyLearning();
    void cancelActionKeyLearning();
    void clearActionKeyAliases();

private:
    bool m_actionKeyCalibrationVisible = false;
    QString m_actionKeyCalibrationSequence;
    QString m_actionKeyCalibrationLabel;
    bool m_actionKeyLearningVisible = false;
    QString m_actionKeyLearningTarget;
    QString m_actionKeyLearningProgress;
    int m_actionKeyAliasCount = 0;
};

} // namespace kest::qtquick
