#pragma once
#include "base/Feature.h"
#include "rotation/EventMarks.h"

#include <QHash>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The singers in their order, their states and the selected one. The event holds order, ids and names; this holds what
/// only the operator knows.
class SingerRotation : public Feature
{
public:
    using Feature::Feature;

    enum class SongPicker { AsSet, Closed };
    /// True when the singer is in the rotation afterwards, also when they were before.
    bool addSinger(const QString &name, SongPicker picker = SongPicker::AsSet);
    /// The name that a new singer gets when this is typed.
    QString spelledAsNew(const QString &name) const;
    /// Who is meant by a name that was typed on a phone.
    std::optional<Singer> singerMeantBy(const QString &name) const;
    void renameSinger(int index, const QString &name);
    /// One place up (negative) or down (positive).
    void moveSinger(int index, int direction);
    void moveSingerBefore(int sourceIndex, int targetIndex);
    void updateSingerState(int index, const QString &state);

    QStringList singers() const { return m_singers; }
    QVariantList singerRows() const { return m_singerRows; }

    int selectedSingerIndex() const { return m_selectedSingerIndex; }
    void setSelectedSingerIndex(int value);
    int selectedSingerId() const;
    /// The next two announce nothing; the refresh that follows does.
    void selectSinger(int index) { m_selectedSingerIndex = index; }
    void selectSingerById(int singerId);
    QString singerState(int singerId) const;
    bool isReady(int singerId) const { return singerState(singerId) == u"Ready"; }
    /// A singer whose song is loaded is here, whatever was noted before.
    void welcomeBack(int singerId);
    /// For an edit under way: the selection stays with its singer. Before singer 0 is the end.
    bool moveInCore(int singerId, int beforeSingerId);

    bool moveSingerToBottomWhenLive() const { return settings.moveSingerToBottomWhenLive; }
    void setMoveSingerToBottomWhenLive(bool value);
    QString singerRotationInsertMode() const { return settings.singerRotationInsertMode; }
    void setSingerRotationInsertMode(const QString &value);
    bool autoOpenSongPickerAfterSingerAdd() const { return settings.autoOpenSongPickerAfterSingerAdd; }
    void setAutoOpenSongPickerAfterSingerAdd(bool value);
    bool titleCaseSingerNames() const { return settings.titleCaseSingerNames; }
    void setTitleCaseSingerNames(bool value);

    /// For the refresh after an edit: keeps selection and states to singers of the rotation, then rebuilds the rows.
    void forgetSingersWhoLeft();
    void rebuildSingerRows();
    /// The rows without their wait times, in rotation order, and the number of times they were rebuilt.
    const QVariantList &singerRowsBase() const { return m_singerRowsBase; }
    int singerRowsRevision() const { return m_singerRowsRevision; }
    void setProjectedRows(const QVariantList &rows) { m_singerRows = rows; }

    EventMarks marks;

    /// What stays between nights.
    struct Settings
    {
        bool moveSingerToBottomWhenLive = false;
        QString singerRotationInsertMode = u"half"_s;
        bool autoOpenSongPickerAfterSingerAdd = true;
        bool titleCaseSingerNames = true;
    } settings;

private:
    bool isRotationIndex(int index) const;
    bool appendSinger(const QString &name);
    void placeNewSinger(int singerId);
    void moveBefore(int singerId, int beforeSingerId);
    QString badge(int singerId, int nextSingerId) const;

    QStringList m_singers;
    int m_selectedSingerIndex = -1;
    QVariantList m_singerRowsBase;
    int m_singerRowsRevision = 0;
    QVariantList m_singerRows;
};

} // namespace kest::qtquick
