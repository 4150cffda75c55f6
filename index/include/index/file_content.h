#pragma once

#include "velt/result.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string_view>
#include <system_error>

namespace kest::index {

using velt::Failure;
using velt::Result;
using velt::Status;

Failure system_failure(std::error_code error);

/// By these a file is taken to be the one it was.
struct FileStamp
{
    std::uint64_t size = 0;
    std::int64_t modified = 0; ///< nanoseconds since 1970

    bool operator==(const FileStamp &) const = default;
};
/// Follows links. Fails for what is not a regular file.
Result<FileStamp> stamp_of(const std::string &path);

/// The bytes of a regular file. They stay where they are when this is moved.
class FileContent
{
public:
    FileContent() = default;
    /// Only for files that are replaced, never changed in place.
    static Result<FileContent> map(const std::filesystem::path &path);
    static Result<FileContent> read(const std::filesystem::path &path);

    std::string_view text() const { return {m_bytes.get(), m_size}; }
    const FileStamp &stamp() const { return m_stamp; }

private:
    std::shared_ptr<const char> m_bytes;
    std::size_t m_size = 0;
    FileStamp m_stamp;
};

/// A whole file that must be UTF-8.
Result<std::string> read_text_file(const std::filesystem::path &path);
Failure not_utf8();
/// Hands over the file in large blocks, which the caller may change; only the last can be shorter than the others.
Status read_blocks(const std::filesystem::path &path, const std::function<void(std::span<char>)> &block);

} // namespace kest::index
