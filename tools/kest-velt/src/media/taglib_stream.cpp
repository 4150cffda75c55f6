#include "media/taglib_stream.h"
#include "support/staged_span.h"

#include <algorithm>

namespace kest::velt {

namespace {

// A length field of a damaged file must not decide how much memory we take.
constexpr std::uint64_t largest_read = 16u << 20;

// Nor may a file of empty chunks keep us busy for hours: TagLib follows them all and remembers each.
constexpr std::uint32_t most_reads = 1u << 18;

} // namespace

TagLibStream::TagLibStream(const CallerStream &stream) : m_stream(stream)
{
    if (const auto length = caller_stream_length(stream); succeeded(length))
        m_length = *length;
}

TagLib::FileName TagLibStream::name() const
{
#ifdef _WIN32
    return L"";
#else
    return "";
#endif
}

template <class T>
bool TagLibStream::succeeded(const Result<T> &result)
{
    if (!result)
        m_failure = result.failure();
    return static_cast<bool>(result);
}

bool TagLibStream::goToPosition()
{
    if (m_callerPosition == m_position)
        return true;
    if (!succeeded(caller_stream_seek(m_stream, SeekFrom::Start, m_position)))
        return false;
    m_callerPosition = m_position;
    return true;
}

TagLib::ByteVector TagLibStream::readBlock(std::size_t length)
{
    const std::uint64_t wanted = m_position < m_length ? std::min<std::uint64_t>(length, m_length - m_position) : 0;
    if (m_failure || wanted == 0)
        return {};
    if (wanted > largest_read || ++m_reads > most_reads) {
        m_failure = Failure{wanted > largest_read ? "Metadata block exceeds 16 MiB" : "Too many metadata blocks"};
        return {};
    }
    if (!goToPosition())
        return {};
    TagLib::ByteVector data(static_cast<unsigned int>(wanted), 0);
    if (!succeeded(caller_stream_read_exact(m_stream, {reinterpret_cast<std::uint8_t *>(data.data()), wanted})))
        return {};
    m_position += wanted;
    m_callerPosition = m_position;
    return data;
}

void TagLibStream::writeBlock(const TagLib::ByteVector &data)
{
    if (!data.isEmpty())
        replace(m_position, data.size(), data);
}

void TagLibStream::insert(const TagLib::ByteVector &data, TagLib::offset_t start, std::size_t replaced)
{
    replace(static_cast<std::uint64_t>(start), replaced, data);
}

void TagLibStream::removeBlock(TagLib::offset_t start, std::size_t length)
{
    replace(static_cast<std::uint64_t>(start), length, {});
}

void TagLibStream::replace(std::uint64_t start, std::uint64_t length, const TagLib::ByteVector &data)
{
    if (m_failure)
        return;
    length = start < m_length ? std::min(length, m_length - start) : 0;
    m_callerPosition.reset();
    const auto *bytes = reinterpret_cast<const std::uint8_t *>(data.data());
    if (!succeeded(replace_span(m_stream, start, length, {bytes, data.size()})))
        return;
    m_length += data.size() - length;
    m_position = start + data.size();
}

void TagLibStream::seek(TagLib::offset_t offset, Position origin)
{
    const std::uint64_t base = origin == Beginning ? 0 : origin == Current ? m_position : m_length;
    m_position =
        static_cast<std::uint64_t>(std::max<TagLib::offset_t>(0, static_cast<TagLib::offset_t>(base) + offset));
}

void TagLibStream::truncate(TagLib::offset_t length)
{
    const auto end = static_cast<std::uint64_t>(length);
    if (end < m_length)
        replace(end, m_length - end, {});
}

} // namespace kest::velt
