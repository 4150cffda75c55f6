#pragma once
#include "operator/Feature.h"
#include "rotation/EventMarks.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The singers in their order, their states and the selected one.
class SingerRotation : public Feature
{
public:
    using Feature::Feature;

    bool moveSingerToBottomWhenLive() const { return settings.moveSingerToBottomWhenLive; }
    void setMoveSingerToBottomWhenLive(bool value);
    QString singerRotationInsertMode() const { return settings.singerRotationInsertMode; }
    void setSingerRotationInsertMode(const QString &value);
    bool autoOpenSongPickerAfterSingerAdd() const { return settings.autoOpenSongPickerAfterSingerAdd; }
    void setAutoOpenSongPickerAfterSingerAdd(bool value);
    bool titleCaseSingerNames() const { return settings.titleCaseSingerNames; }
    void setTitleCaseSingerNames(bool value);
    QStringList singers() const { return m_singers; }
    int selectedSingerIndex() const { return m_selectedSingerIndex; }
    void setSelectedSingerIndex(int value);
    QVariantList singerRows() const { return m_singerRows; }

    bool addSinger(const QString &name);
    void renameSinger(int index, const QString &name);
    void moveSinger(int index, int direction);
    void moveSingerBefore(int sourceIndex, int targetIndex);
    void updateSingerState(int index, const QString &state);

    void selectSinger(int index) { m_selectedSingerIndex = index; }
    /// Keeps the selection within the rotation.
    void clampSelection();
    void rebuildSingerRows();

    EventMarks marks;

    /// What stays between nights.
    struct Settings
    {
        bool moveSingerToBottomWhenLive = false;
        QString singerRotationInsertMode = QStringLiteral("half");
        bool autoOpenSongPickerAfterSingerAdd = true;
        bool titleCaseSingerNames = true;
    } settings;

private:
    QStringList m_singers;
    int m_selectedSingerIndex = -1;
    QVariantList m_singerRows;
};

} // namespace kest::qtquick
