#pragma once
#include "base/Features.h"

#include <QJsonArray>
#include <QJsonObject>

namespace kest::qtquick {

/// The performances as they are saved. A save comes every few seconds, and reading years of them would make the
/// pictures stop each time, so it is done only when they may have changed.
class SavedPerformances
{
public:
    QJsonArray of(const SharedCore &core);

private:
    std::weak_ptr<kest_core> m_core; ///< Not its address, which another may get.
    quint64 m_libraryGeneration = 0; ///< A performance follows its song.
    int m_nextId = 0;
    int m_count = 0;
    QJsonArray m_performances;
};

/// The running event as it is saved.
QJsonObject eventRecoveryDocument(const Features &features);

/// Whether anything would be missing if the running event were gone.
bool hasEventContent(kest_core *core);

} // namespace kest::qtquick
