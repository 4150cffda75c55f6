#include "kest_velt.h"

bool kest_velt_convert_structured(const char *, uint64_t, uint32_t, kest_velt_write_fn, void *)
{
    return false;
}
