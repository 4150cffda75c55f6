#pragma once
#include <QAbstractListModel>
#include <QVariant>

namespace kest::qtquick {

/// Thousands of rows for a list view, each a map in the role `entry`. Other rows change the list in place: the view
/// keeps its delegates, its place and its current row, and only what is on screen crosses over to QML.
class RowListModel : public QAbstractListModel
{
    Q_OBJECT
    Q_PROPERTY(int count READ count NOTIFY replaced)

public:
    const QVariantList &rows() const { return m_rows; }
    int count() const { return int(m_rows.size()); }

    /// Hands back the rows it had, so that a long list can be let go of elsewhere.
    QVariantList replace(QVariantList rows);
    void updateRow(int row, const QVariantMap &entry);

    /// Empty when there is no such row.
    Q_INVOKABLE QVariantMap entryAt(int index) const { return m_rows.value(index).toMap(); }
    /// The different texts of one column.
    Q_INVOKABLE QStringList valuesOf(const QString &key) const;
    /// One column, row by row.
    Q_INVOKABLE QVariantList column(const QString &key) const;

    int rowCount(const QModelIndex &parent) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "entry"}}; }

Q_SIGNALS:
    void replaced();

private:
    QVariantList m_rows;
};

} // namespace kest::qtquick
