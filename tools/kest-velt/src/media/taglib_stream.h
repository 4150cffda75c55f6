#pragma once
// The caller's stream as TagLib wants to see one.
#include "support/caller_stream.h"

#include <taglib/tiostream.h>

namespace kest::velt {

/// TagLib reports no stream errors and says that a file was saved when its writes failed. This stream keeps the first
/// failure and touches the file no more after it: ask for `failure()` after every TagLib call that matters.
class TagLibStream final : public TagLib::IOStream
{
public:
    explicit TagLibStream(const CallerStream &stream);

    const std::optional<Failure> &failure() const { return m_failure; }

    TagLib::FileName name() const override;
    TagLib::ByteVector readBlock(std::size_t length) override;
    void writeBlock(const TagLib::ByteVector &data) override;
    void insert(const TagLib::ByteVector &data, TagLib::offset_t start = 0, std::size_t replace = 0) override;
    void removeBlock(TagLib::offset_t start = 0, std::size_t length = 0) override;
    bool readOnly() const override { return !m_stream.writable; }
    bool isOpen() const override { return true; }
    void seek(TagLib::offset_t offset, Position origin = Beginning) override;
    TagLib::offset_t tell() const override { return static_cast<TagLib::offset_t>(m_position); }
    TagLib::offset_t length() override { return static_cast<TagLib::offset_t>(m_length); }
    void truncate(TagLib::offset_t length) override;

private:
    template <class T>
    bool succeeded(const Result<T> &result);
    bool goToPosition();
    void replace(std::uint64_t start, std::uint64_t length, const TagLib::ByteVector &data);

    const CallerStream &m_stream;
    std::optional<Failure> m_failure;
    std::uint64_t m_length = 0;
    std::uint64_t m_position = 0;
    std::uint32_t m_reads = 0;
    std::optional<std::uint64_t> m_callerPosition; // spares a seek before most reads
};

} // namespace kest::velt
