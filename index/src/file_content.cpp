#include "index/open_file.h"

#include "velt/unicode.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace kest::index {
namespace {

Failure last_failure()
{
    return system_failure({errno, std::generic_category()});
}

Result<FileStamp> regular_stamp(const struct stat &status)
{
    if (S_ISDIR(status.st_mode))
        return system_failure(std::make_error_code(std::errc::is_a_directory));
    if (!S_ISREG(status.st_mode))
        return system_failure(std::make_error_code(std::errc::invalid_argument));
    return FileStamp{static_cast<std::uint64_t>(status.st_size),
                     status.st_mtim.tv_sec * std::int64_t{1'000'000'000} + status.st_mtim.tv_nsec};
}

} // namespace

Failure system_failure(std::error_code error)
{
    return {error.message(), error};
}

Result<FileStamp> stamp_of(const std::string &path)
{
    struct stat status;
    if (::stat(path.c_str(), &status) != 0)
        return last_failure();
    return regular_stamp(status);
}

Result<OpenFile> OpenFile::open(const std::string &path)
{
    // Without O_NONBLOCK the call would wait for the other end of a pipe.
    OpenFile file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    struct stat status;
    if (file.m_file < 0 || ::fstat(file.m_file, &status) != 0)
        return last_failure();
    const auto stamp = regular_stamp(status);
    if (!stamp)
        return stamp.failure();
    file.m_stamp = *stamp;
    return file;
}

OpenFile::~OpenFile()
{
    if (m_file >= 0)
        ::close(m_file);
}

Result<std::size_t> OpenFile::read(std::span<char> buffer) const
{
    std::size_t done = 0;
    while (done < buffer.size()) {
        const ssize_t count = ::read(m_file, buffer.data() + done, buffer.size() - done);
        if (count == 0)
            break;
        if (count > 0)
            done += static_cast<std::size_t>(count);
        else if (errno != EINTR)
            return last_failure();
    }
    return done;
}

Result<FileContent> FileContent::map(const std::filesystem::path &path)
{
    const auto file = OpenFile::open(path);
    if (!file)
        return file.failure();
    FileContent content;
    content.m_stamp = file->stamp();
    const std::size_t size = file->stamp().size;
    if (size == 0)
        return content;
    void *bytes = ::mmap(nullptr, size, PROT_READ, MAP_SHARED, file->descriptor(), 0);
    if (bytes == MAP_FAILED)
        return last_failure();
    content.m_size = size;
    content.m_bytes = {static_cast<const char *>(bytes),
                       [size](const char *mapped) { ::munmap(const_cast<char *>(mapped), size); }};
    return content;
}

Result<FileContent> FileContent::read(const std::filesystem::path &path)
{
    const auto file = OpenFile::open(path);
    if (!file)
        return file.failure();
    std::unique_ptr<char[]> bytes(new char[file->stamp().size]);
    const auto size = file->read({bytes.get(), file->stamp().size});
    if (!size)
        return size.failure();
    FileContent content;
    content.m_stamp = file->stamp();
    content.m_size = *size;
    content.m_bytes = {bytes.release(), std::default_delete<const char[]>()};
    return content;
}

Result<std::string> read_text_file(const std::filesystem::path &path)
{
    const auto content = FileContent::read(path);
    if (!content)
        return content.failure();
    if (!velt::is_valid_utf8(content->text()))
        return not_utf8();
    return std::string(content->text());
}

Failure not_utf8()
{
    return {"the file is not valid UTF-8", std::make_error_code(std::errc::illegal_byte_sequence)};
}

Status read_blocks(const std::filesystem::path &path, const std::function<void(std::span<char>)> &block)
{
    const auto file = OpenFile::open(path);
    if (!file)
        return file.failure();
    std::vector<char> buffer(256 * 1024);
    while (true) {
        const auto size = file->read(buffer);
        if (!size)
            return size.failure();
        if (*size > 0)
            block(std::span(buffer).first(*size));
        if (*size < buffer.size())
            return velt::Done{};
    }
}

} // namespace kest::index
