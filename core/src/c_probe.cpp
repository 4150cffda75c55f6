#include "kest_core.h"

uint64_t kest_performance_probe_default_write_bytes()
{
    return 0;
}

int kest_performance_probe_parse_result(const char *)
{
    return 0;
}

int kest_performance_probe_ok()
{
    return 0;
}

const char *kest_performance_probe_message()
{
    return "";
}

const char *kest_performance_probe_exported_path()
{
    return "";
}

const char *kest_performance_probe_payload_label()
{
    return "";
}

const char *kest_performance_probe_identity()
{
    return "";
}

int kest_performance_probe_write_present()
{
    return 0;
}

double kest_performance_probe_write_bytes_per_second()
{
    return 0.0;
}

int kest_performance_probe_read_present()
{
    return 0;
}

double kest_performance_probe_read_bytes_per_second()
{
    return 0.0;
}

double kest_performance_probe_total_milliseconds()
{
    return 0.0;
}

const char *kest_format_bytes(uint64_t)
{
    return "";
}

const char *kest_format_bytes_per_second(double)
{
    return "";
}

const char *kest_format_milliseconds(double)
{
    return "";
}
