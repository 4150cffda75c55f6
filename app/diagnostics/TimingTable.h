#pragma once
#include <QMap>
#include <QString>
#include <QVariantList>

namespace kest::qtquick {

/// How long each kind of work took, in milliseconds. A label has the form "Area.Step".
class TimingTable
{
public:
    /// Drops what is no duration or has no label. An empty detail keeps the one before.
    void add(const QString &label, double milliseconds, const QString &detail);
    void clear() { m_rows.clear(); }

    qsizetype size() const { return m_rows.size(); }
    /// "name", "count", "average", "maximum", "last", "minimum", "total", "detail"; the slowest first, then by name.
    QVariantList rows() const;

private:
    struct TimingRow
    {
        QString name;
        quint64 count = 0;
        double total = 0;
        double minimum = 0;
        double maximum = 0;
        double last = 0;
        QString detail;
    };

    QMap<QString, TimingRow> m_rows;
};

} // namespace kest::qtquick
