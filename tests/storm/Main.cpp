// order_storm FOLDER ORDERS [SEED]: starts itself as a client that trades, and kills this client again and again.
#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include "tests/storm/KillLoop.h"
#include "tests/storm/OrderStorm.h"

#include <iostream>

namespace {

int RunClient(const Path& folder, int orders, unsigned seed)
{
    SetDataFolder(folder / "data");
    COrderStorm storm(folder, seed);
    storm.Run(orders);
    return storm.HasFaults() ? Faulty : Fine;
}

}  // namespace

int main(int argc, char** argv)
{
    if (argc < 3) {
        std::cerr << "order_storm FOLDER ORDERS [SEED]\n";
        return 2;
    }
    const Path folder = argv[1];
    const int orders = ToInt(argv[2]);
    const unsigned seed = argc > 3 ? static_cast<unsigned>(ToInt(argv[3])) : 1;
    // StartClient passes five arguments, the program's name included, so a count above four marks
    // the client's role.
    if (argc > 4)
        return RunClient(folder, orders, seed);

    std::filesystem::create_directories(folder / "data");
    Random random(seed);
    int kills = 0, exitCode = -1;
    // Only a killed client gives -1 and is followed by another. One that ends by itself, with Fine
    // or Faulty, ends the loop.
    while (exitCode < 0) {
        // Pick gives 0 to 59999, so a client lives for 4000 to 63999 ms.
        const auto life = std::chrono::milliseconds(4000 + Pick(random, 60000));
        // Each client gets a fresh seed from this generator, so it does not repeat the deeds of
        // the one before.
        exitCode = WaitOrKill(StartClient(argv, std::to_string(random())), std::chrono::steady_clock::now() + life);
        kills += exitCode < 0;
    }
    const CDiary diary(folder / "diary.txt");
    std::cout << diary.GetOrderCount() << " orders, " << kills << " kills, exit code " << exitCode << "\n";
    for (const auto& [name, count] : diary.GetCounts())
        std::cout << "  " << name << ": " << count << "\n";
    return exitCode;
}
