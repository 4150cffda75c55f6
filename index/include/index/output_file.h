#pragma once

#include "index/file_content.h"

#include <string>

namespace kest::index {

/// A file written beside its place under a name of its own. It takes its place in one step, so that whoever maps the
/// old file keeps it; without `publish` nothing is left of it.
class OutputFile
{
public:
    static Result<OutputFile> create(const std::filesystem::path &path);
    OutputFile(OutputFile &&other) noexcept;
    OutputFile &operator=(OutputFile &&) = delete;
    ~OutputFile();

    /// A failure shows in `close`.
    void write(std::string_view text);
    std::uint64_t size() const { return m_size; }
    const std::filesystem::path &temporary_path() const { return m_temporary; }
    void overwrite_start(std::string_view bytes);

    Result<FileStamp> close();
    Status publish();

private:
    OutputFile(std::filesystem::path path, int file);
    void flush();

    std::filesystem::path m_path, m_temporary;
    int m_file;
    std::string m_waiting;
    std::uint64_t m_size = 0;
    int m_error = 0;
};

} // namespace kest::index
