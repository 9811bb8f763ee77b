// save_storm FOLDER KILLS [SEED]: starts itself as a client that saves all the time, and kills this client again and
// again.
#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include "tests/storm/KillLoop.h"
#include "tests/storm/SaveStorm.h"

#include <iostream>

namespace {

// Returns only when the storm has found a fault. A client that finds none goes on saving in Run()
// until it is killed, so its return value is Faulty in either case.
int RunClient(const Path& folder, unsigned seed)
{
    SetDataFolder(folder / "data");
    CSaveStorm storm(folder, seed);
    if (!storm.HasFaults())
        storm.Run();
    return Faulty;
}

}  // namespace

int main(int argc, char** argv)
{
    if (argc < 3) {
        std::cerr << "save_storm FOLDER KILLS [SEED]\n";
        return 2;
    }
    const Path folder = argv[1];
    const unsigned seed = argc > 3 ? static_cast<unsigned>(ToInt(argv[3])) : 1;
    // A fourth argument marks the client process. The process that counts the kills is started
    // with at most three.
    if (argc > 4)
        return RunClient(folder, seed);

    std::filesystem::create_directories(folder / "data");
    constexpr std::chrono::minutes longestLife(3);
    Random random(seed);
    int kills = 0;
    for (; kills < ToInt(argv[2]); ++kills) {
        const auto end = std::chrono::steady_clock::now() + longestLife;
        const int exitCode = WaitOrKill(StartClient(argv, std::to_string(random())), end);
        // An exit code of 0 or more means that the client ended by itself, which counts as a
        // fault.
        if (exitCode >= 0)
            break;
        if (std::chrono::steady_clock::now() > end) {
            std::cerr << "FAULT: the client hangs\n";
            break;
        }
    }
    std::cout << kills << " kills\n";
    // The loop is left early only after a fault, so fewer kills than were asked for means Faulty.
    return kills < ToInt(argv[2]) ? Faulty : Fine;
}
