/*
 * Checks the arithmetic of turning pages, the places of the panes and the way settings pass
 * through text. Settings are compared by what Format makes of them.
 */
#include "panes/splitpage/SplitSettings.h"

#include "tests/support/Testing.h"

TEST_CASE("a split page turns by whole screens, round and round")
{
    // In the first case 9 + 3 = 12 is past the 10 symbols, so base returns to 0; in the second, -3
    // becomes 9 / 3 * 3 = 9.
    struct {
        const char* what;
        int symbols, base, step, length, expected;
    } const cases[] = {
        {"behind the last, which is not full", 3, 9, 1, 10, 0},
        {"before the first, to the rest", 3, 0, -1, 10, 9},
        {"before the first, when all are full", 4, 0, -1, 8, 4},
        {"a list that has become shorter", 2, 8, 1, 5, 0},
        {"an empty list", 6, 0, 1, 0, 0},
    };
    for (const auto& c : cases) {
        CSplitSettings settings;
        settings.symbolCount = c.symbols;
        settings.base = c.base;
        settings.TurnPage(c.step, c.length);
        CHECK_MESSAGE(settings.base == c.expected, c.what);
    }
}

TEST_CASE("each pane has its place in the list")
{
    const auto places = [](const CSplitSettings& settings) {
        // Here -1 stands for a pane that follows no list.
        std::vector<int> all;
        for (int pane = 0; pane < settings.GetPaneCount(); ++pane)
            all.push_back(settings.PlaceOf(pane).value_or(-1));
        return all;
    };
    CHECK(places(CSplitSettings::Parse("<data SymbolCount='2'/>")) == std::vector{0, 1, 0, 1});
    CHECK(places(CSplitSettings::Parse("<data SymbolCount='4'/>")) == std::vector{0, 1, 2, 3});
    // No SymbolCount is given, yet nine panes are expected, because Extra alone fixes the count.
    CHECK(places(CSplitSettings::Parse("<data Extra='HVMSPPage'/>")) == std::vector{0, 1, 2, -1, -1, 3, 6, 5, 4});
}

TEST_CASE("the settings of a split page come back; unsound ones give way to the defaults")
{
    CSplitSettings settings;
    settings.symbolCount = 6;
    settings.firstKind = TickKind::Quote;
    settings.font.SetSize(20);
    // The quote and the angle brackets have to be escaped in the XML and come back unchanged.
    settings.list = CListID(ListType::User, "a'<b>");
    settings.base = 12;
    CHECK(CSplitSettings::Parse(settings.Format()).Format() == settings.Format());

    // Each of these values breaks its own rule: 5 and 999 are not on their lists, -7 is raised to
    // 0, and 1000 is no font size.
    const CSplitSettings mended =
        CSplitSettings::Parse("<data SymbolCount='5' SubChart1='999' BaseSymbolIndex='-7' FontSize='1000'/>");
    CHECK(mended.Format() == CSplitSettings().Format());
    // The tag is never closed, so the text does not load at all.
    CHECK(CSplitSettings::Parse("<data").Format() == CSplitSettings().Format());
}
