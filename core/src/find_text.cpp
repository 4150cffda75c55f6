#include "find_text.h"

#if defined(__SSE2__) || defined(_M_X64)
#include <bit>
#include <cstring>
#include <emmintrin.h>
#define KEST_SSE2
#endif

namespace kest::core {

std::size_t findText(std::string_view text, std::string_view word, std::size_t from)
{
#ifdef KEST_SSE2
    // Sixteen places at once: only where first and last byte fit is the rest of the word worth a look.
    constexpr std::size_t places = 16;
    const __m128i first = _mm_set1_epi8(word.front());
    const __m128i last = _mm_set1_epi8(word.back());
    const std::size_t toLast = word.size() - 1;
    const auto load = [&](std::size_t at) {
        return _mm_loadu_si128(reinterpret_cast<const __m128i *>(text.data() + at));
    };
    for (; from + toLast + places <= text.size(); from += places) {
        const __m128i fits =
            _mm_and_si128(_mm_cmpeq_epi8(load(from), first), _mm_cmpeq_epi8(load(from + toLast), last));
        for (unsigned bits = _mm_movemask_epi8(fits); bits != 0; bits &= bits - 1) {
            const std::size_t place = from + std::countr_zero(bits);
            if (std::memcmp(text.data() + place, word.data(), word.size()) == 0)
                return place;
        }
    }
#endif
    return text.find(word, from);
}

} // namespace kest::core
