#pragma once
#if defined(__SSE2__) || defined(_M_X64)
#include <immintrin.h>
#endif

namespace kest::core {

/// While it lives, this thread treats numbers too small to be heard as zero. A filter that rings out in silence
/// ends in such numbers, and many processors are a hundred times slower with them.
class DenormalsAreZero
{
public:
    DenormalsAreZero() : m_mode(mode()) { setMode(m_mode | flush); }
    ~DenormalsAreZero() { setMode(m_mode); }
    DenormalsAreZero(const DenormalsAreZero &) = delete;
    DenormalsAreZero &operator=(const DenormalsAreZero &) = delete;

private:
#if defined(__SSE2__) || defined(_M_X64)
    using Mode = unsigned;
    static constexpr Mode flush = 0x8040;
    static Mode mode() { return _mm_getcsr(); }
    static void setMode(Mode mode) { _mm_setcsr(mode); }
#elif defined(__aarch64__) && defined(__GNUC__)
    using Mode = unsigned long;
    static constexpr Mode flush = 1ul << 24;
    static Mode mode()
    {
        Mode mode;
        asm volatile("mrs %0, fpcr" : "=r"(mode));
        return mode;
    }
    static void setMode(Mode mode) { asm volatile("msr fpcr, %0" : : "r"(mode)); }
#else
    using Mode = int;
    static constexpr Mode flush = 0;
    static Mode mode() { return 0; }
    static void setMode(Mode) {}
#endif
    Mode m_mode;
};

} // namespace kest::core
