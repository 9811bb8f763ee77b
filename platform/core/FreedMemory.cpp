#include "platform/core/FreedMemory.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <malloc.h>
#include <new>

#ifndef WATCHES_FREED_MEMORY

// operator delete wipes what it frees: a login and each order leave the user's password and keys in dozens of buffers,
// many of them inside libraries, and a core file or swap space would keep them.
void operator delete(void* block) noexcept
{
    // Only the first 4,096 bytes are wiped. Larger blocks hold market data, or a request whose secrets stand at its
    // start.
    constexpr std::size_t mostWiped = 4096;
    if (block)
        explicit_bzero(block, std::min(malloc_usable_size(block), mostWiped));
    std::free(block);
}

void operator delete(void* block, std::size_t) noexcept
{
    operator delete(block);
}

#endif

void WipeStack()
{
    constexpr std::size_t deepestRequest = 64 << 10;
    std::array<char, deepestRequest> left;
    explicit_bzero(left.data(), left.size());
}
