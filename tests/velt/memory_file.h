#pragma once
// A media file in memory behind the stream callback, with the faults that a caller's callback may have.
#include "tools/kest-velt/src/support/caller_stream.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <vector>

struct MemoryFile
{
    kest::velt::Bytes bytes;
    std::uint64_t position = 0;

    struct Call
    {
        int op;
        std::int64_t offset;
        std::uint64_t length;
        bool operator==(const Call &) const = default;
    };
    std::vector<Call> calls;
    std::uint64_t bytesRead = 0;

    std::uint64_t longestTransfer = UINT64_MAX; // reads and writes may be shorter than asked for
    int callsUntilCancel = -1;                  // from then on everything fails
    int readsUntilFailure = -1;                 // one read fails; what follows succeeds
    int changesUntilFailure = -1;               // one write or cut stops halfway; what follows succeeds
    std::uint64_t room = UINT64_MAX;            // on the disk: it may be claimed, but not filled
    int overstatedOp = -1;                      // this read or write claims one byte too many
    std::uint64_t claimedLength = 0;            // for files larger than a test should hold

    MemoryFile() = default;
    explicit MemoryFile(std::string_view text) : bytes(text.begin(), text.end()) {}

    std::string text() const { return {bytes.begin(), bytes.end()}; }
    kest::velt::CallerStream stream(bool writable) { return {&MemoryFile::answer, this, writable}; }
    int count(int op) const
    {
        return static_cast<int>(std::ranges::count_if(calls, [op](const Call &call) { return call.op == op; }));
    }

    static std::int64_t answer(void *user, std::int32_t op, std::int64_t offset, std::uint8_t *buffer,
                               std::uint64_t length)
    {
        auto &file = *static_cast<MemoryFile *>(user);
        file.calls.push_back({op, offset, length});
        if (file.callsUntilCancel >= 0 && file.callsUntilCancel-- <= 0) {
            file.callsUntilCancel = 0;
            return -1;
        }
        if (op == 0 && file.readsUntilFailure >= 0 && file.readsUntilFailure-- == 0)
            return -1;
        if ((op == 1 || op == 4) && file.changesUntilFailure >= 0 && file.changesUntilFailure-- == 0) {
            if (op == 1)
                file.perform(op, offset, buffer, length / 2);
            return -1;
        }
        if (op == 1 && file.position + length > file.room) {
            if (file.position < file.room)
                file.perform(op, offset, buffer, file.room - file.position);
            return -1;
        }
        if (op == file.overstatedOp)
            return static_cast<std::int64_t>(length + 1);
        return file.perform(op, offset, buffer, length);
    }

private:
    std::int64_t perform(int op, std::int64_t offset, std::uint8_t *buffer, std::uint64_t length)
    {
        const std::uint64_t size = bytes.size();
        const std::uint64_t transfer = std::min(length, longestTransfer);
        switch (op) {
        case 0: {
            const std::uint64_t count = position < size ? std::min(transfer, size - position) : 0;
            std::copy_n(bytes.begin() + static_cast<std::ptrdiff_t>(std::min(position, size)), count, buffer);
            position += count;
            bytesRead += count;
            return static_cast<std::int64_t>(count);
        }
        case 1:
            bytes.resize(std::max(size, position + transfer));
            std::copy_n(buffer, transfer, bytes.begin() + static_cast<std::ptrdiff_t>(position));
            position += transfer;
            return static_cast<std::int64_t>(transfer);
        case 2: {
            const std::uint64_t base = length == 0 ? 0 : length == 1 ? std::max(size, claimedLength) : position;
            const std::int64_t target = static_cast<std::int64_t>(base) + offset;
            if (target < 0)
                return -1;
            position = static_cast<std::uint64_t>(target);
            return target;
        }
        case 3:
            return static_cast<std::int64_t>(std::max(size, claimedLength));
        case 4:
            bytes.resize(static_cast<std::size_t>(offset));
            return 0;
        case 5:
            return 0;
        }
        return -1;
    }
};
