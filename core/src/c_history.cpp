#include "kest_core.h"

int kest_core_history_begin(kest_core *)
{
    return 0;
}

int kest_core_history_commit(kest_core *)
{
    return -1;
}

void kest_core_history_cancel(kest_core *) {}

void kest_core_history_clear(kest_core *) {}

int kest_core_history_transaction_open(kest_core *)
{
    return 0;
}

int kest_core_undo(kest_core *)
{
    return 0;
}

int kest_core_redo(kest_core *)
{
    return 0;
}

int kest_core_undo_count(kest_core *)
{
    return 0;
}

int kest_core_redo_count(kest_core *)
{
    return 0;
}
