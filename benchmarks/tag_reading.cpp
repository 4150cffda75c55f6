// Reading the provider tag of a collection: our read-back against TagLib opening the same files.
#include "kest_velt.h"

#include <taglib/flacfile.h>
#include <taglib/mp4file.h>
#include <taglib/tfilestream.h>
#include <taglib/tpropertymap.h>
#include <taglib/xiphcomment.h>

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include <fcntl.h>
#include <unistd.h>

namespace {

constexpr int files = 10'000;

struct OpenFile
{
    int descriptor;
    std::uint64_t bytes_read = 0;
};

std::int64_t answer(void *user, std::int32_t op, std::int64_t offset, std::uint8_t *buffer, std::uint64_t length)
{
    auto &file = *static_cast<OpenFile *>(user);
    switch (op) {
    case KEST_VELT_STREAM_READ: {
        const ssize_t count = read(file.descriptor, buffer, length);
        file.bytes_read += count > 0 ? static_cast<std::uint64_t>(count) : 0;
        return count;
    }
    case KEST_VELT_STREAM_SEEK:
        return lseek(file.descriptor, offset, length == 0 ? SEEK_SET : length == 1 ? SEEK_END : SEEK_CUR);
    case KEST_VELT_STREAM_LENGTH: {
        const off_t position = lseek(file.descriptor, 0, SEEK_CUR), end = lseek(file.descriptor, 0, SEEK_END);
        lseek(file.descriptor, position, SEEK_SET);
        return end;
    }
    }
    return -1;
}

// What TagLib asks of its stream, for the comparison of bytes.
class CountingStream : public TagLib::FileStream
{
public:
    using FileStream::FileStream;
    TagLib::ByteVector readBlock(std::size_t length) override
    {
        TagLib::ByteVector data = FileStream::readBlock(length);
        bytes_read += data.size();
        return data;
    }
    std::uint64_t bytes_read = 0;
};

std::uint64_t read_with_velt(const std::string &path)
{
    OpenFile file{open(path.c_str(), O_RDONLY)};
    std::size_t length = 0;
    const auto keep = [](const char *, std::uint64_t size, const std::uint8_t *, std::uint64_t, void *user) {
        *static_cast<std::size_t *>(user) = size;
    };
    kest_velt_media_look_up(answer, &file, keep, &length);
    close(file.descriptor);
    if (length < 100)
        std::exit(1);
    return file.bytes_read;
}

template <class File>
std::uint64_t read_with_taglib(const std::string &path)
{
    CountingStream stream(path.c_str(), true);
    File file(&stream, false);
    if (!file.isValid() || file.tag()->properties().isEmpty())
        std::exit(1);
    return stream.bytes_read;
}

struct Measured
{
    double seconds = 1e9;
    std::uint64_t bytes = 0;
};

template <class Read>
void measure(Measured &best, const std::vector<std::string> &paths, Read read)
{
    const auto start = std::chrono::steady_clock::now();
    best.bytes = 0;
    for (const std::string &path : paths)
        best.bytes += read(path);
    best.seconds =
        std::min(best.seconds, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

template <class File>
void compare(const std::filesystem::path &folder, const std::string &name, const std::string &options)
{
    const std::filesystem::path original = folder / name;
    const std::string command = "ffmpeg -y -loglevel error -f lavfi -i sine=duration=20 " + options +
                                " -metadata title=Song -metadata artist=Singer -metadata date=1999 '" +
                                original.string() + "'";
    if (std::system(command.c_str()) != 0)
        std::exit(1);
    std::vector<std::string> paths;
    for (int i = 0; i < files; ++i) {
        paths.push_back(folder / (std::to_string(i) + original.extension().string()));
        std::filesystem::copy_file(original, paths.back());
    }
    Measured velt, taglib;
    for (int round = 0; round < 5; ++round) {
        measure(taglib, paths, read_with_taglib<File>);
        measure(velt, paths, read_with_velt);
    }
    std::printf("%-22s time %.2f x TagLib (%.0f ms), bytes %.2f x TagLib (%.0f a file)\n", name.c_str(),
                velt.seconds / taglib.seconds, velt.seconds * 1000, double(velt.bytes) / double(taglib.bytes),
                double(velt.bytes) / files);
    for (const std::string &path : paths)
        std::filesystem::remove(path);
}

} // namespace

int main()
{
    const auto folder = std::filesystem::temp_directory_path() / ("kest-tags-" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    const std::string cover = "-f lavfi -i mandelbrot=size=600x600 -map 0 -map 1 -frames:v 1 -c:v mjpeg -q:v 2 "
                              "-disposition:v attached_pic ";
    compare<TagLib::FLAC::File>(folder, "plain.flac", "");
    compare<TagLib::MP4::File>(folder, "plain.m4a", "-c:a aac");
    compare<TagLib::FLAC::File>(folder, "cover.flac", cover);
    compare<TagLib::MP4::File>(folder, "cover.m4a", cover + "-c:a aac");
    std::filesystem::remove_all(folder);
}
