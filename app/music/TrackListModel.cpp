#include "music/TrackListModel.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

enum Role { PathRole = Qt::UserRole, TitleRole };

/// The file's name without its suffix.
QString trackTitle(const QString &path)
{
    const QString name = path.mid(std::max(path.lastIndexOf(u'/'), path.lastIndexOf(u'\\')) + 1);
    const qsizetype dot = name.lastIndexOf(u'.');
    return dot >= 0 && dot < name.size() - 1 ? name.first(dot) : name;
}

} // namespace

void TrackListModel::show(const QStringList &tracks)
{
    const QStringList before = m_tracks;
    if (tracks == before)
        return;
    // Only the rows between the common beginning and the common end are touched.
    const int first = int(std::ranges::mismatch(before, tracks).in1 - before.begin());
    int oldEnd = int(before.size()), newEnd = int(tracks.size());
    while (oldEnd > first && newEnd > first && before[oldEnd - 1] == tracks[newEnd - 1]) {
        --oldEnd;
        --newEnd;
    }
    if (oldEnd == newEnd && showAsOneMove(tracks, first, oldEnd - 1))
        return;
    if (newEnd > oldEnd) {
        beginInsertRows({}, oldEnd, newEnd - 1);
        m_tracks = tracks;
        endInsertRows();
    } else if (newEnd < oldEnd) {
        beginRemoveRows({}, newEnd, oldEnd - 1);
        m_tracks = tracks;
        endRemoveRows();
    } else {
        m_tracks = tracks;
    }
    if (const int end = std::min(oldEnd, newEnd); end > first)
        Q_EMIT dataChanged(index(first), index(end - 1));
}

bool TrackListModel::showAsOneMove(const QStringList &tracks, int first, int last)
{
    const auto movedFromFirstToLast = [first, last](const QStringList &from, const QStringList &to) {
        return from[first] == to[last] &&
               std::equal(from.begin() + first + 1, from.begin() + last + 1, to.begin() + first);
    };
    if (movedFromFirstToLast(m_tracks, tracks))
        beginMoveRows({}, first, first, {}, last + 1);
    else if (movedFromFirstToLast(tracks, m_tracks))
        beginMoveRows({}, last, last, {}, first);
    else
        return false;
    m_tracks = tracks;
    endMoveRows();
    return true;
}

int TrackListModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_tracks.size());
}

QVariant TrackListModel::data(const QModelIndex &index, int role) const
{
    const QString path = m_tracks.value(index.row());
    return role == PathRole ? path : role == TitleRole ? trackTitle(path) : QVariant();
}

QHash<int, QByteArray> TrackListModel::roleNames() const
{
    return {{PathRole, "path"}, {TitleRole, "trackTitle"}};
}

} // namespace kest::qtquick
