#include "kest_core.h"

kest_core *kest_core_create()
{
    return nullptr;
}

void kest_core_destroy(kest_core *) {}

const char *kest_core_last_error(kest_core *)
{
    return "Invalid Kest core";
}
