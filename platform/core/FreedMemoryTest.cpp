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
    const int memory = open("/proc/self/mem", O_RDONLY | O_CLOEXEC);  // reading freed memory directly would be a fault
    REQUIRE(pread(memory, left.data(), left.size(), static_cast<off_t>(place)) == std::ssize(left));
    close(memory);
    CHECK(left.find("7wKorv9xPm") == left.npos);
}

#endif
