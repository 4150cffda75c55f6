#pragma once
#include "base/Feature.h"

#include <QMap>
#include <QSet>
#include <QString>
#include <QStringList>

class QKeyEvent;

namespace kest::qtquick {

/// Keyboards whose function row sends other keys: a volume or media key can stand in for F1 to F12. Learned in one go,
/// or asked about when such a key is pressed.
class ActionKeys : public Feature
{
public:
    using Feature::Feature;

    // The question about one key
    bool actionKeyCalibrationVisible() const { return !m_actionKeyCalibrationSequence.isEmpty(); }
    QString actionKeyCalibrationSequence() const { return m_actionKeyCalibrationSequence; }
    QString actionKeyCalibrationLabel() const { return m_actionKeyCalibrationLabel; }
    QStringList functionKeyCalibrationChoices() const;
    void assignActionKeyAlias(const QString &functionKey, bool remember);
    void dismissActionKeyCalibration();

    // Learning the whole row
    bool actionKeyLearningVisible() const { return m_actionKeyLearningIndex >= 0; }
    QString actionKeyLearningTarget() const;
    QString actionKeyLearningProgress() const;
    void startActionKeyLearning();
    void cancelActionKeyLearning();

    int actionKeyAliasCount() const;
    void clearActionKeyAliases();
    /// The keys that stand for a function key.
    QStringList aliasesOf(const QString &functionKey) const;

    /// Every key press comes by here first; true when it was one of ours.
    bool handleKey(const QKeyEvent &event);
    void forgetEverything();

    /// What stays between nights.
    struct Settings
    {
        QMap<QString, QString> persistedActionKeyAliases; ///< Key text to "F1" ... "F12".
    } settings;

private:
    bool handleFunctionRowLearningKey(const QKeyEvent &event);
    bool handleActionKeyCalibrationKey(const QKeyEvent &event);
    void closeQuestion();

    QMap<QString, QString> m_sessionActionKeyAliases;
    QSet<QString> m_handledActionKeys;
    QString m_actionKeyCalibrationSequence;
    QString m_actionKeyCalibrationLabel;
    int m_actionKeyLearningIndex = -1;
};

/// An alias that may be stored: a known action key that stands for one of the function keys.
bool isStorableAlias(const QString &keyText, const QString &functionKey);

} // namespace kest::qtquick
