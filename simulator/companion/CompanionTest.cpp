/*
 * Removes the client's receiver without sending "closekelous", so that only the companion's timer
 * can notice the loss and close the window.
 */
#include "platform/testing/WindowTesting.h"
#include "simulator/companion/CompanionDlg.h"
#include "tests/support/Testing.h"

TEST_CASE("the companion ends with its client, also when that cannot say so")
{
    const CFreshDataFolder data;
    // The client's name must exist first, because the companion closes at a timer tick that does
    // not find it.
    std::optional<CMessageReceiver> client(Companion::NameOfClient("PELM"));
    const CCompanionDlg companion({.user = "us", .key = "key", .applicationId = "PELM"});
    REQUIRE(companion.m_hWnd);
    client.reset();
    CHECK(PumpUntil([&] { return !companion.m_hWnd; }));
}
