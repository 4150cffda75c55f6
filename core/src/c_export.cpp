#include "kest_core.h"

kest_library_export *kest_library_export_create(kest_core *)
{
    return nullptr;
}

void kest_library_export_destroy(kest_library_export *) {}

int kest_library_export_count(const kest_library_export *)
{
    return 0;
}

const char *kest_library_export_text_0(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_text_2(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_text_3(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_text_6(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_text_7(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_csv_path(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_csv_filename(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_csv_artist(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_csv_title(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_csv_format(const kest_library_export *, int)
{
    return "";
}

const char *kest_library_export_csv_cdg_path(const kest_library_export *, int)
{
    return "";
}

const char *kest_csv_quote_field(const char *)
{
    return "";
}
