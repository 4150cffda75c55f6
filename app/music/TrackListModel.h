#pragma once
#include <QAbstractListModel>
#include <QStringList>

namespace kest::qtquick {

/// Tracks for a list view, with the roles "path" and "trackTitle". It changes in place and never resets, so a view of
/// thousands of tracks keeps its rows and its scroll position.
class TrackListModel : public QAbstractListModel
{
public:
    using QAbstractListModel::QAbstractListModel;

    const QStringList &tracks() const { return m_tracks; }
    void show(const QStringList &tracks);

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    bool showAsOneMove(const QStringList &tracks, int first, int last);

    QStringList m_tracks;
};

} // namespace kest::qtquick
