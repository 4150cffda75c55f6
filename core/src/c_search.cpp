#include "kest_core.h"

int kest_core_search(kest_core *, const char *, int)
{
    return 0;
}

int kest_core_search_filtered(kest_core *, const char *, int, int, int, int, int, const char *)
{
    return 0;
}

int kest_core_search_result_count(kest_core *)
{
    return 0;
}

int kest_core_search_result_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_search_result_title(kest_core *, int)
{
    return "";
}

const char *kest_core_search_result_artist(kest_core *, int)
{
    return "";
}

const char *kest_core_search_result_path(kest_core *, int)
{
    return "";
}

const char *kest_core_search_result_format(kest_core *, int)
{
    return "";
}

const char *kest_core_search_result_cdg_path(kest_core *, int)
{
    return "";
}

const char *kest_core_search_result_karaoke_provider(kest_core *, int)
{
    return "";
}

int kest_core_search_results_current(kest_core *)
{
    return 0;
}

int kest_core_library_page_search(kest_core *, const char *, int, int, int, int, int, int, const char *)
{
    return 0;
}

int kest_core_library_page_count(kest_core *)
{
    return 0;
}

int kest_core_library_page_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_library_page_title(kest_core *, int)
{
    return "";
}

const char *kest_core_library_page_artist(kest_core *, int)
{
    return "";
}

const char *kest_core_library_page_path(kest_core *, int)
{
    return "";
}

const char *kest_core_library_page_format(kest_core *, int)
{
    return "";
}

const char *kest_core_library_page_cdg_path(kest_core *, int)
{
    return "";
}

const char *kest_core_library_page_karaoke_provider(kest_core *, int)
{
    return "";
}

int kest_media_extension_is_mp3(const char *)
{
    return 0;
}
