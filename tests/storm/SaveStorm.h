#pragma once

#include "tests/client/TestClient.h"
#include "tests/storm/OrderKinds.h"

// CSaveStorm: a user who saves all kinds of things until the program is killed. Each saved state has a number: the next
// start must find the last state or the one before, undamaged. Faults go to the standard error stream.
class CSaveStorm {
public:
    CSaveStorm(const Path& folder, unsigned seed);

    void Run();
    bool HasFaults() const { return m_faults > 0; }

private:
    struct Deed;
    static const Deed s_deeds[];

    void Complain(cstr what);
    void PlanDeath();
    void TryImport(const Path& folder);
    void CheckForDamage();
    void Check();
    void Note(cstr line);

    Path m_diary;
    Random m_random;
    // For each Deed, by its name: the number of the last state that was certainly saved, and of the last one whose
    // saving was begun.
    std::map<CString, std::pair<int, int>> m_states;
    std::optional<CTestClient> m_client;
    int m_faults = 0;
};
