#include "api/core_handle.h"

using namespace kest::core;

int kest_core_history_begin(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->history.begin(core->state)); });
}

int kest_core_history_commit(kest_core *core)
{
    return answer(core, -1, [=] {
        if (!core->history.transactionOpen())
            return -1;
        const bool stored = core->history.commit(core->state);
        return core->history.transactionOpen() ? -1 : int(stored);
    });
}

void kest_core_history_cancel(kest_core *core)
{
    change(core, [=] { core->history.cancel(); });
}

void kest_core_history_clear(kest_core *core)
{
    change(core, [=] { core->history.clear(); });
}

int kest_core_history_transaction_open(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->history.transactionOpen()); });
}

int kest_core_undo(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->history.undo(core->state)); });
}

int kest_core_redo(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->history.redo(core->state)); });
}

int kest_core_undo_count(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->history.undoCount()); });
}

int kest_core_redo_count(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->history.redoCount()); });
}
