#include "diagnostics/TimingTable.h"

#include "base/Literals.h"

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

void TimingTable::add(const QString &label, double milliseconds, const QString &detail)
{
    constexpr qsizetype longestDetail = 240;
    if (label.isEmpty() || !std::isfinite(milliseconds) || milliseconds < 0)
        return;
    TimingRow &row = m_rows[label];
    row.name = label;
    row.minimum = row.count == 0 ? milliseconds : std::min(row.minimum, milliseconds);
    row.maximum = std::max(row.maximum, milliseconds);
    row.last = milliseconds;
    row.total += milliseconds;
    ++row.count;
    if (!detail.isEmpty())
        row.detail = detail.left(longestDetail);
}

QVariantList TimingTable::rows() const
{
    QList<TimingRow> sorted = m_rows.values();
    std::ranges::stable_sort(sorted, std::greater(), &TimingRow::maximum);
    QVariantList rows;
    for (const TimingRow &row : std::as_const(sorted)) {
        rows.append(QVariantMap{{u"name"_s, row.name},
                                {u"count"_s, row.count},
                                {u"average"_s, row.total / double(row.count)},
                                {u"maximum"_s, row.maximum},
                                {u"last"_s, row.last},
                                {u"minimum"_s, row.minimum},
                                {u"total"_s, row.total},
                                {u"detail"_s, row.detail}});
    }
    return rows;
}

} // namespace kest::qtquick
