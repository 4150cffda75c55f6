#include "index/output_file.h"

#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace kest::index {
namespace {

constexpr std::size_t buffer_size = 64 * 1024;

std::filesystem::path temporary_name(const std::filesystem::path &path)
{
    return path.native() + ".tmp";
}

Failure failure_of(int error)
{
    return system_failure({error, std::generic_category()});
}

} // namespace

Result<OutputFile> OutputFile::create(const std::filesystem::path &path)
{
    const std::filesystem::path temporary = temporary_name(path);
    ::unlink(temporary.c_str()); // an old one may be a link
    const int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0)
        return failure_of(errno);
    return OutputFile(path, file);
}

OutputFile::OutputFile(std::filesystem::path path, int file)
    : m_path(std::move(path))
    , m_temporary(temporary_name(m_path))
    , m_file(file)
{
    m_waiting.reserve(buffer_size);
}

OutputFile::OutputFile(OutputFile &&other) noexcept
    : m_path(std::move(other.m_path))
    , m_temporary(std::exchange(other.m_temporary, {}))
    , m_file(std::exchange(other.m_file, -1))
    , m_waiting(std::move(other.m_waiting))
    , m_size(other.m_size)
    , m_error(other.m_error)
{}

OutputFile::~OutputFile()
{
    if (m_file >= 0)
        ::close(m_file);
    if (!m_temporary.empty())
        ::unlink(m_temporary.c_str());
}

void OutputFile::write(std::string_view text)
{
    m_size += text.size();
    while (!text.empty()) {
        const std::size_t count = std::min(text.size(), buffer_size - m_waiting.size());
        m_waiting.append(text.substr(0, count));
        text.remove_prefix(count);
        if (m_waiting.size() == buffer_size)
            flush();
    }
}

void OutputFile::flush()
{
    for (std::string_view rest = m_waiting; !rest.empty() && !m_error;) {
        const ssize_t count = ::write(m_file, rest.data(), rest.size());
        if (count >= 0)
            rest.remove_prefix(static_cast<std::size_t>(count));
        else if (errno != EINTR)
            m_error = errno;
    }
    m_waiting.clear();
}

void OutputFile::overwrite_start(std::string_view bytes)
{
    flush();
    if (!m_error && ::pwrite(m_file, bytes.data(), bytes.size(), 0) != static_cast<ssize_t>(bytes.size()))
        m_error = errno ? errno : EIO;
}

Result<FileStamp> OutputFile::close()
{
    flush();
    if (::close(std::exchange(m_file, -1)) != 0 && !m_error)
        m_error = errno;
    if (m_error)
        return failure_of(m_error);
    return stamp_of(m_temporary);
}

Status OutputFile::publish()
{
    if (::rename(m_temporary.c_str(), m_path.c_str()) != 0)
        return failure_of(errno);
    m_temporary.clear();
    return velt::Done{};
}

} // namespace kest::index
