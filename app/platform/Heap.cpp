#include "platform/Heap.h"

#include <QThreadPool>

#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace kest::qtquick {

void freeMemoryWithoutBacklog()
{
#ifdef __GLIBC__
    ::mallopt(M_MXFAST, 0); // each thread keeps its own small cache of blocks, so allocating stays quick
#endif
}

void returnFreedMemory()
{
#ifdef __GLIBC__
    QThreadPool::globalInstance()->start([] { ::malloc_trim(0); });
#endif
}

} // namespace kest::qtquick
