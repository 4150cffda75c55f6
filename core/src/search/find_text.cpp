#include "search/find_text.h"

#if defined(__SSE2__) || defined(_M_X64)
#include <bit>
#include <cstdint>
#include <cstring>
#include <emmintrin.h>
#define KEST_SSE2
#endif

namespace kest::core {
namespace {

#ifdef KEST_SSE2

/// Marks those of 16 places at which the first byte of a word stands here and its last byte there.
std::uint64_t fits(const char *here, const char *there, __m128i first, __m128i last)
{
    const __m128i a = _mm_cmpeq_epi8(_mm_loadu_si128(reinterpret_cast<const __m128i *>(here)), first);
    const __m128i b = _mm_cmpeq_epi8(_mm_loadu_si128(reinterpret_cast<const __m128i *>(there)), last);
    return static_cast<std::uint32_t>(_mm_movemask_epi8(_mm_and_si128(a, b)));
}

#endif

} // namespace

std::size_t findText(std::string_view text, std::string_view word, std::size_t from)
{
#ifdef KEST_SSE2
    // 64 places at once: only where first and last byte fit is the rest of the word worth a look.
    const __m128i first = _mm_set1_epi8(word.front());
    const __m128i last = _mm_set1_epi8(word.back());
    const std::size_t toLast = word.size() - 1;
    for (; from + toLast + 64 <= text.size(); from += 64) {
        const char *here = text.data() + from;
        const char *there = here + toLast;
        std::uint64_t places = fits(here, there, first, last) | fits(here + 16, there + 16, first, last) << 16 |
                               fits(here + 32, there + 32, first, last) << 32 |
                               fits(here + 48, there + 48, first, last) << 48;
        for (; places != 0; places &= places - 1) {
            const char *place = here + std::countr_zero(places);
            if (toLast < 2 || std::memcmp(place + 1, word.data() + 1, toLast - 1) == 0)
                return static_cast<std::size_t>(place - text.data());
        }
    }
#endif
    return text.find(word, from);
}

} // namespace kest::core
