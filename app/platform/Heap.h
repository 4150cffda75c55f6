#pragma once

namespace kest::qtquick {

/// Makes the thread that frees memory do all the work of it. Left alone, the GNU allocator sets small blocks aside and
/// sorts them in when a large one is freed, by whichever thread: after a worker has dropped a library of 500,000 songs,
/// one such call holds the window for a tenth of a second.
void freeMemoryWithoutBacklog();

/// Gives freed memory back to the system, on a thread of the pool. The GNU allocator returns only the end of a heap by
/// itself, and every decoder leaves a small block behind what it freed: a megabyte a song would stay for the night.
void returnFreedMemory();

} // namespace kest::qtquick
