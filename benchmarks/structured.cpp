// Converts documents of 64 MiB: time against another JSON library's reading and writing, memory in documents.

#include "kest_velt.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <chrono>
#include <cstdio>
#include <functional>
#include <string>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr std::size_t document_size = 64u << 20;

struct Cost
{
    double seconds = 0;
    double documents = 0; // most memory at any time, the document itself included
};

/// Fills the document with numbered records; "%d" in a record stands for its number.
std::string make_document(const char *record)
{
    std::string text = "[";
    text.reserve(document_size);
    char buffer[1000];
    for (int i = 0;; ++i) {
        const int length = std::snprintf(buffer, sizeof buffer, record, i, i, i, i, i);
        if (text.size() + length + 1 > document_size)
            break;
        text.append(buffer, length).append(1, ',');
    }
    text.back() = ']';
    return text;
}

/// In a process of its own, so that its peak is its own.
Cost measure(const char *record, const std::function<bool(const std::string &)> &work)
{
    int ends[2];
    if (pipe(ends) != 0)
        return {};
    if (fork() == 0) {
        const std::string document = make_document(record);
        const auto start = std::chrono::steady_clock::now();
        const bool done = work(document);
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        const Cost cost{time.count(), usage.ru_maxrss * 1024.0 / document_size};
        _exit(done && write(ends[1], &cost, sizeof cost) == sizeof cost ? 0 : 1);
    }
    Cost cost;
    close(ends[1]);
    if (read(ends[0], &cost, sizeof cost) != sizeof cost)
        std::puts("the conversion failed");
    close(ends[0]);
    wait(nullptr);
    return cost;
}

bool convert(const std::string &document, std::uint32_t format)
{
    return kest_velt_convert_structured(
        document.data(), document.size(), format, [](const char *, std::uint64_t, void *) {}, nullptr);
}

bool convert_elsewhere(const std::string &document)
{
    rapidjson::Document parsed;
    parsed.Parse<rapidjson::kParseFullPrecisionFlag>(document.data(), document.size());
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    return !parsed.HasParseError() && parsed.Accept(writer);
}

} // namespace

int main()
{
    const struct
    {
        const char *name, *record;
    } documents[] = {
        {"songs", R"({"id":%d,"title":"The Song Number %d","artist":"Some Singer and Band %d","provider":"SC",)"
                  R"("path":"/media/karaoke/Some Singer/The Song Number %d.mp3","plays":%d})"},
        {"uneven records", R"({"name":"Singer %d","song %d":{"key":-2,"tempo":1.05},"notes":["first","second %d"]})"},
        {"bare digits", "%d"},
    };
    std::printf("%-16s %-8s %8s %10s %10s\n", "64 MiB of", "to", "seconds", "baseline", "documents");
    for (const auto &document : documents) {
        const Cost baseline = measure(document.record, convert_elsewhere);
        std::printf("%-16s %-8s %8.2f %9.2fx %10.1f\n", document.name, "baseline", baseline.seconds, 1.0,
                    baseline.documents);
        for (const auto &[name, format] : {std::pair{"json", KEST_VELT_FORMAT_JSON}, {"auto", KEST_VELT_FORMAT_AUTO}}) {
            const Cost cost = measure(document.record, [format](const auto &text) { return convert(text, format); });
            std::printf("%-16s %-8s %8.2f %9.2fx %10.1f\n", document.name, name, cost.seconds,
                        cost.seconds / baseline.seconds, cost.documents);
        }
    }
}
