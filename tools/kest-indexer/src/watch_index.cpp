#include "watch_index.h"

#include "index/numbers.h"
#include "index/output_file.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <format>
#include <iostream>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace kest::indexer {
namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using Stamp = std::uint64_t; // nanoseconds since 1970; the name of a generation

/// Somebody may still be opening a younger generation.
constexpr Stamp kept_time = std::chrono::nanoseconds(10min).count();
constexpr std::size_t kept_generations = 3;

Result<Stamp> current_stamp()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    if (now < 0s)
        return Failure{"the system clock is set before 1970", std::make_error_code(std::errc::invalid_argument)};
    return static_cast<Stamp>(std::chrono::nanoseconds(now).count());
}

std::optional<Stamp> stamp_of_folder(const fs::directory_entry &entry)
{
    std::error_code ignored;
    const std::string name = entry.path().filename();
    if (name.starts_with('+') || entry.is_symlink(ignored) || !entry.is_directory(ignored))
        return std::nullopt;
    return index::parse_number<Stamp>(name);
}

void remove_old_generations(const fs::path &generations, Stamp published)
{
    std::error_code ignored;
    if (!fs::is_directory(fs::symlink_status(generations, ignored)))
        return;
    std::vector<std::pair<Stamp, fs::path>> found;
    for (fs::directory_iterator entry(generations, ignored); entry != fs::directory_iterator();
         entry.increment(ignored))
        if (const auto stamp = stamp_of_folder(*entry))
            found.emplace_back(*stamp, entry->path());
    std::ranges::sort(found, std::greater());
    for (std::size_t i = kept_generations; i < found.size(); ++i)
        if (found[i].first < published && published - found[i].first > kept_time)
            fs::remove_all(found[i].second, ignored);
}

bool can_be_listed(const std::string &folder)
{
    std::error_code error;
    fs::directory_iterator(folder, error);
    return !error;
}

/// Where a root that is away was found when it was there, also behind a link.
std::string last_place(const fs::path &root)
{
    std::error_code ignored;
    const fs::path target = fs::is_symlink(fs::symlink_status(root, ignored))
                                ? root.parent_path() / fs::read_symlink(root, ignored)
                                : fs::absolute(root, ignored);
    const fs::path place = fs::weakly_canonical(target, ignored);
    return (place.has_filename() ? place : place.parent_path()).native();
}

Status publish(const fs::path &index_root, Stamp stamp)
{
    auto pointer = index::OutputFile::create(index_root / "current.txt");
    if (!pointer)
        return pointer.failure();
    pointer->write(std::format("generations/{}\n", stamp));
    if (const auto closed = pointer->close(); !closed)
        return closed.failure();
    return pointer->publish();
}

std::string one_line(std::string text)
{
    std::ranges::replace_if(text, [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    return text;
}

/// Names a folder that the last sweep could still read.
void report_unlisted(const std::vector<std::string> &unlisted, const std::vector<std::string> &told)
{
    std::vector<std::string> news;
    std::ranges::copy_if(unlisted, std::back_inserter(news),
                         [&](const std::string &folder) { return std::ranges::find(told, folder) == told.end(); });
    if (!news.empty())
        std::cerr << "kest-indexer: " << one_line(news.front())
                  << (news.size() > 1 ? std::format(" and {} more", news.size() - 1) : "") << " cannot be read\n";
}

void report(const Result<BuildResult> &sweep)
{
    if (sweep) {
        std::cout << std::format("UPDATED\ttracks={}\tkeys={}\tindexBytes={}\tscanMs={:.3f}\tbuildMs={:.3f}\n",
                                 sweep->tracks, sweep->keys, sweep->index_bytes, sweep->scan_ms, sweep->build_ms)
                  << std::flush;
        std::cerr << std::format("kest-indexer: published {} tracks, {} keys, {} bytes in {:.3f} ms\n", sweep->tracks,
                                 sweep->keys, sweep->index_bytes, sweep->scan_ms + sweep->build_ms);
    } else {
        std::cout << "FAILED\n" << std::flush;
        std::cerr << "kest-indexer: index sweep failed: " << sweep.error() << '\n';
    }
    std::cout.clear(); // nobody may be listening now, but the index is still wanted
    std::cerr.clear();
}

} // namespace

IndexWatch::IndexWatch(std::vector<std::string> media_roots, fs::path index_root)
    : m_media_roots(std::move(media_roots))
    , m_index_root(std::move(index_root))
{}

IndexWatch::~IndexWatch()
{
    if (m_lock >= 0)
        ::close(m_lock);
}

/// Holds the root until this ends. File systems without locks do without.
Status IndexWatch::lock()
{
    if (m_lock >= 0)
        return velt::Done{};
    m_lock = ::open(m_index_root.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (m_lock < 0)
        return index::system_failure({errno, std::generic_category()});
    if (::flock(m_lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return velt::Done{};
    ::close(std::exchange(m_lock, -1));
    return Failure{"another indexer is at work in " + m_index_root.native()};
}

Result<BuildResult> IndexWatch::sweep()
{
    const fs::path generations = m_index_root / "generations";
    std::error_code error;
    fs::create_directories(generations, error);
    if (error)
        return index::system_failure(error);
    if (const Status locked = lock(); !locked)
        return locked.failure();
    const auto stamp = current_stamp();
    if (!stamp)
        return stamp.failure();
    const auto previous = index::current_generation(m_index_root);
    std::vector<std::string> present, absent;
    for (const std::string &root : m_media_roots) {
        if (can_be_listed(root))
            present.push_back(root);
        else
            absent.push_back(last_place(root));
    }
    if (present.empty()) { // this will fail and name the first
        present = m_media_roots;
        absent.clear();
    }
    auto built = build_index(present, generations / std::to_string(*stamp),
                             previous && *previous != m_index_root ? *previous : fs::path(), {}, absent);
    if (!built)
        return built;
    built->unlisted.insert(built->unlisted.begin(), absent.begin(), absent.end());
    if (const Status published = publish(m_index_root, *stamp); !published)
        return published.failure();
    remove_old_generations(generations, *stamp);
    return built;
}

void watch_index(std::vector<std::string> media_roots, fs::path index_root, std::uint64_t interval_seconds)
{
    constexpr std::uint64_t longest_interval = 100ull * 365 * 24 * 3600;
    const std::chrono::seconds interval(std::clamp<std::uint64_t>(interval_seconds, 1, longest_interval));
    std::signal(SIGTERM, [](int) { ::_exit(0); });
    std::signal(SIGPIPE, SIG_IGN);
    IndexWatch watch(std::move(media_roots), std::move(index_root));
    std::vector<std::string> told;
    while (true) {
        const auto start = std::chrono::steady_clock::now();
        const auto sweep = watch.sweep();
        if (sweep)
            report_unlisted(sweep->unlisted, std::exchange(told, sweep->unlisted));
        report(sweep);
        std::this_thread::sleep_until(start + interval);
    }
}

} // namespace kest::indexer
