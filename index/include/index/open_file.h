#pragma once

#include "index/file_content.h"

namespace kest::index {

/// A regular file that is open for reading.
class OpenFile
{
public:
    static Result<OpenFile> open(const std::string &path);
    OpenFile(OpenFile &&other) noexcept : m_file(std::exchange(other.m_file, -1)), m_stamp(other.m_stamp) {}
    OpenFile &operator=(OpenFile &&) = delete;
    ~OpenFile();

    int descriptor() const { return m_file; }
    const FileStamp &stamp() const { return m_stamp; }
    /// From the current position on. Gives fewer bytes only at the end of the file.
    Result<std::size_t> read(std::span<char> buffer) const;

private:
    explicit OpenFile(int file) : m_file(file) {}

    int m_file;
    FileStamp m_stamp;
};

} // namespace kest::index
