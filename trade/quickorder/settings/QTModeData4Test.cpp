/*
 * Checks the round trip through the XML file, the treatment of invalid values and the merging of
 * shared and personal files. The tests compare complete settings with expected ones built from
 * defaults, so a member that changes unasked fails them too.
 */
#include "trade/quickorder/settings/QTModeData4.h"

#include "tests/support/Testing.h"

TEST_CASE_FIXTURE(CFreshDataFolder, "the settings of all windows come back from their file")
{
    QuickTradeSettings settings;
    CQTModeData4& fourth = settings[3];
    fourth.keyEnable = fourth.spreadOrder = fourth.mitEnable = true;
    // The default has nine functions, so this shows that an empty list is stored as such.
    fourth.keyList = {};
    fourth.volList = {7, 499};
    fourth.mitSellPrice = -2;
    fourth.left = -1200;
    fourth.lastProdId = "A&'<.TW";
    fourth.prodList = {"2330.TW", "2317.TW"};
    // The last colour, with a special value that is written as -2.
    fourth.colors[13] = {~1U, RGB(1, 2, 3)};

    const Path file = DataFolder() / "QTBarSetting.xml";
    SaveQuickTradeSettings(settings, file);
    CHECK(LoadQuickTradeSettings(file) == settings);
    CHECK(CString(*ReadFile(file)).Contains("\t<MIT Enable='1' BuyPrice='-1' SellPrice='-2' />\n</QTModeData>\n"));
}

TEST_CASE_FIXTURE(CFreshDataFolder, "values that would order wildly are not taken from the file")
{
    const Path file = DataFolder() / "QTBarSetting.xml";
    // Index 14 is one past the last colour, and index 10 one past the last window.
    REQUIRE(WriteFileAtomically(file,
                                "<Result><QTModeData Index='1'><Normal SpreadNum='500' SpreadPt='0' Vol='4,0,-3'/>"
                                "<MIT BuyPrice='11'/><ColorSet FontSize='9'><Item Index='14' BKColor='1' FnColor='1'/>"
                                "</ColorSet></QTModeData><QTModeData Index='10'/></Result>"));
    QuickTradeSettings expected;
    expected[1].volList = {4};
    CHECK(LoadQuickTradeSettings(file) == expected);
}

TEST_CASE_FIXTURE(CFreshDataFolder, "who shares the settings of the ladders gives orders in his own way")
{
    const Path shared = DataFolder() / "QTBarSetting.xml";
    QuickTradeSettings settings;
    settings[0].mitEnable = settings[0].spreadOrder = true;
    settings[0].mitBuyPrice = 2;
    settings[0].volList = {50};
    settings[0].fontSize = 3;
    QuickTradeFiles{shared, DataFolder() / "first.xml"}.Save(settings);

    QuickTradeSettings next;
    next[0].fontSize = 3;
    // The file next.xml doesn't exist, so only the font size comes through from the shared file.
    CHECK(QuickTradeFiles{shared, DataFolder() / "next.xml"}.Load() == next);
    CHECK(QuickTradeFiles{shared, DataFolder() / "first.xml"}.Load() == settings);
}
