/*
 * Checks the rows offered for a typed text, then drives a symbol box by keyboard inside a test
 * window.
 */
#include "market/symbolbox/Suggestions.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "market/symbolbox/SymbolEditToolBar.h"
#include "market/testing/TestMarket.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

using Rows = std::vector<CString>;

TEST_CASE("recent symbols that match come first, by code, and more than fifty found end in a row for more")
{
    Suggestions suggestions{"tsm", "TW", [](cstr id) { return CString(id == "1101.TW" ? "cement" : "TSMC"); }};
    // "TSM.US" matches the typed text but not the filter "TW". "1101.TW" passes the filter, but
    // neither its code nor "cement" contains "tsm".
    const Rows recent{"2330.TW", "1101.TW", "0050.TW", "TSM.US"};
    CHECK(suggestions.Rows(recent, {}) == Rows{"0050.TW", "2330.TW"});
    CHECK(suggestions.Rows({"2330.TW"}, {"9999.TW"}) == Rows{"2330.TW", "-", "9999.TW"});
    CHECK(suggestions.Rows({}, Rows(50, "x")).back() == "x");
    CHECK(suggestions.Rows({}, Rows(51, "x")).back() == ">");
}

TEST_CASE("typing offers symbols, and choosing one tells the parent once")
{
    const CTestMarket market;
    CTestWindow host;
    CVELSymbolEditToolBar bar;
    bar.CreateToolBar(WS_VISIBLE, &host);
    bar.CreateSymbolCombo(140);
    bar.FocusSymbolEdit();
    TypeText("台積");
    REQUIRE(PumpUntil([&] { return bar.GetCombo()->FindStringExact("2330.TW") == 0; }));
    PressKey(VK_DOWN);
    KeepPicture(host, "symbol-box");
    PressKey(VK_RETURN);
    host.SetFocus();
    CHECK(bar.GetSymbolText() == "2330.TW");
    // Enter has settled the text, so moving the focus to the host must not add a second notice.
    CHECK(std::ranges::count(host.m_notifications, CBN_XTP_EXECUTE, &CTestWindow::Notice::code) == 1);

    bar.FocusSymbolEdit();
    TypeText("9999");
    CHECK(bar.GetCombo()->IsBeingTypedIn());
    PressKey(VK_RETURN);
    // after Enter the code no longer counts as being typed, although no symbol has it
    CHECK_FALSE(bar.GetCombo()->IsBeingTypedIn());

    host.SetFocus();
    bar.SetSymbolText("2330.TW");
    bar.FocusSymbolEdit();
    TypeText("11");
    PressKey(VK_ESCAPE);
    CHECK(bar.GetSymbolText() == "2330.TW");
    // The second notice comes from Enter on "9999". Escape settles the text "11", so it adds none.
    CHECK(std::ranges::count(host.m_notifications, CBN_XTP_EXECUTE, &CTestWindow::Notice::code) == 2);
}
