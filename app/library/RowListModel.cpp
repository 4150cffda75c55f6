#include "library/RowListModel.h"

#include <QSet>

namespace kest::qtquick {

QVariantList RowListModel::replace(QVariantList rows)
{
    const int before = count();
    const int after = int(rows.size());
    if (after < before)
        beginRemoveRows({}, after, before - 1);
    else if (after > before)
        beginInsertRows({}, before, after - 1);
    m_rows.swap(rows);
    if (after < before)
        endRemoveRows();
    else if (after > before)
        endInsertRows();
    if (const int kept = std::min(before, after); kept > 0)
        Q_EMIT dataChanged(index(0), index(kept - 1));
    Q_EMIT replaced();
    return rows;
}

void RowListModel::updateRow(int row, const QVariantMap &entry)
{
    m_rows[row] = entry;
    Q_EMIT dataChanged(index(row), index(row));
}

QStringList RowListModel::valuesOf(const QString &key) const
{
    QSet<QString> values;
    for (const QVariant &row : m_rows)
        values.insert(row.toMap().value(key).toString());
    return values.values();
}

QVariantList RowListModel::column(const QString &key) const
{
    QVariantList values;
    values.reserve(m_rows.size());
    for (const QVariant &row : m_rows)
        values.append(row.toMap().value(key));
    return values;
}

QVariant RowListModel::data(const QModelIndex &index, int role) const
{
    return role == Qt::UserRole ? entryAt(index.row()) : QVariant();
}

} // namespace kest::qtquick

#include "moc_RowListModel.cpp"
