// The first byte of an input chooses a reader, which gets the rest.
#define DOCTEST_CONFIG_IMPLEMENT  // helpers of the client's tests use doctest's checks
#include "platform/windows/MessageLoop.h"
#include "tests/client/TestClient.h"
#include "tests/fuzz/Readers.h"
#include "tests/support/folder/FreshDataFolder.h"

#include <doctest/doctest.h>
#include <fstream>

namespace {

const std::vector<Reader>& AllReaders()
{
    static const std::vector<Reader> readers = [] {
        std::vector<Reader> all;
        for (const auto& list :
             {PageReaders(), FileReaders(), PackageReaders(), MessageReaders(), BrokerReaders(), ScriptReaders()})
            all.insert(all.end(), list.begin(), list.end());
        return all;
    }();
    return readers;
}

void WriteSamples(const Path& folder)
{
    for (char place = 0; const Reader& reader : AllReaders()) {
        std::ofstream(folder / fmt::format("{}-{}", int{place}, reader.name)) << place << reader.sample;
        ++place;
    }
}

}  // namespace

void Require(bool holds, std::string_view what)
{
    if (holds)
        return;
    fmt::print(stderr, "Failed: {}\n", what);
    std::abort();
}

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    // Folder and client are never deleted: many readers need the running client until the process ends.
    new CFreshDataFolder;
    new CTestClient;
    // Ends the process before anything that the client still uses is destroyed: the function that is registered last
    // runs first.
    std::atexit([] { std::_Exit(EXIT_SUCCESS); });
    if (const char* folder = std::getenv("PELM_SAMPLES")) {
        WriteSamples(folder);
        std::_Exit(0);
    }
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size)
{
    if (size == 0)
        return 0;
    const Reader& reader = AllReaders()[static_cast<unsigned char>(*data) % AllReaders().size()];
    reader.read(std::string(data + 1, size - 1));
    constexpr int inputsBetweenMessages = 500;
    if (static int count = 0; ++count % inputsBetweenMessages == 0)
        PumpMessages();
    return 0;
}
