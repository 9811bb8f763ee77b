#include "platform/core/FreedMemory.h"

#include "platform/core/String.h"
#include "tests/support/Testing.h"

#include <fcntl.h>
#include <unistd.h>

#ifndef WATCHES_FREED_MEMORY

TEST_CASE("a freed buffer keeps nothing of a request")
{
    auto form = std::make_unique<CString>("u0=demo&u1=SIM0&u4=Zq7wKorv9xPm");
    const auto place = reinterpret_cast<std::uintptr_t>(form->data());
    form.reset();

    std::string left(40, '.');
    // reads the freed memory through this file, since reading it by a pointer would be a fault
    const int memory = open("/proc/self/mem", O_RDONLY | O_CLOEXEC);
    REQUIRE(pread(memory, left.data(), left.size(), static_cast<off_t>(place)) == std::ssize(left));
    close(memory);
    CHECK(left.find("7wKorv9xPm") == left.npos);
}

#endif
