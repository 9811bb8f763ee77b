/*
 * Checks the way from contract texts to table rows, the recovery of a remembered product, and the
 * arithmetic of scrolling and layout. The chain is built from literal attribute texts through
 * BuildSeries, so Load and its symbol lookup take no part. Rows are compared as one string, which
 * covers their order, labels and missing sides together.
 */
#include "trade/options/OptionChain.h"

#include "tests/support/Testing.h"
#include "trade/options/OptionLayout.h"
#include "trade/options/OptionProducts.h"

namespace {

using enum OptionListKind;

// A text that can't be parsed makes value() throw, so a mistyped contract ends the test instead of
// dropping out of the chain.
COptionChain ChainOf(std::initializer_list<std::pair<const char*, const char*>> contracts)
{
    std::vector<OptionRowInfo> rows;
    for (const auto& [symbol, text] : contracts)
        rows.push_back({symbol, ParseContractAttributes(text).value()});
    return COptionChain::BuildSeries(rows);
}

// A side without a contract leaves its place blank, as in "[ 120 p120]".
CString Describe(const std::vector<OptionPair>& rows)
{
    CString text;
    for (const OptionPair& row : rows)
        text += fmt::format("[{} {} {}]", row.call, row.label, row.put);
    return text;
}

}  // namespace

TEST_CASE("calls and puts line up by month, week and the value of the strike")
{
    // The input is out of order on purpose of the sort: 2016 comes first. The put "100.0" precedes
    // the call "100", so the pair is labelled "100.0". The call's lone V5 keeps it regular.
    const COptionChain chain = ChainOf({{"next", "V1=2016;V2=01;V3=100;V4=C"},
                                        {"p100", "V1=2015;V2=12;V3=100.0;V4=P"},
                                        {"c100", "V1=2015;V2=12;V3=100;V4=c;V5=W"},
                                        {"p120", "V1=2015;V2=12;V3=120;V4=P"},
                                        {"c95", "V1=2015;V2=12;V3=95.5;V4=C"},
                                        {"week", "V1=2015;V2=12;V3=100;V4=P;V5=W;V6=2"}});
    CHECK(Join(chain.GetItems(Months), " ") == "2015/12W2 2015/12 2016/01");
    CHECK(Join(chain.GetItems(Strikes), " ") == "95.5 100 120");
    CHECK(chain.GetDefaultItem(Months) == "2015/12");
    CHECK(Describe(chain.GetRows(Months, "2015/12")) == "[c95 95.5 ][c100 100.0 p100][ 120 p120]");
    CHECK(Describe(chain.GetRows(Strikes, "100")) == "[ 2015/12W2 week][c100 2015/12 p100][next 2016/01 ]");
    // The distances from 110 are 14.5, 10 and 10; the first of the equal ones is row 1.
    CHECK(FindNearestStrike(chain.GetRows(Months, "2015/12"), 110) == 1);
    CHECK_FALSE(ParseContractAttributes("V1=2015;V2=12;V4=C"));
}

TEST_CASE("a remembered product finds its way in a catalogue that has changed")
{
    const std::vector<OptionProduct> products = {{"TF", "A", "index", "", "X.TF"},
                                                 {"TF", "A", "index", "", "Y.TF"},
                                                 {"HK", "B", "metal", "", "G.HK"},
                                                 {"HK", "B", "stock", "", "S.HK"}};
    // Case is ignored. A known kind outweighs the group: "A,stock" leads to S.HK in group B. A
    // text with only two parts falls back to the first product.
    const std::pair<const char*, const char*> cases[] = {{"a,INDEX,y.tf", "Y.TF"}, {"A,stock,gone", "S.HK"},
                                                         {"B,gone,gone", "G.HK"},  {"gone,gone,gone", "X.TF"},
                                                         {"B,S.HK", "X.TF"},       {"", "X.TF"}};
    for (const auto& [text, symbol] : cases)
        CHECK_MESSAGE(NormaliseProductText(products, text)->symbol == symbol, text);
    CHECK_FALSE(NormaliseProductText({}, "A,index,X.TF"));
}

TEST_CASE("the table is centred and turned without empty rows")
{
    // Row 38 would start at 38 - 5 = 33, but the last full page starts at 30.
    CHECK(CentredTopRow(38, 40, 10) == 30);
    CHECK(CentredTopRow(20, 40, 10) == 15);
    CHECK(CentredTopRow(3, 5, 10) == 0);
    // From row 10 the next page would start at 20 and show only five rows, so it starts at 15.
    CHECK(NextPageTopRow(10, 25, 10) == 15);
    CHECK(NextPageTopRow(15, 25, 10) == 0);
}

TEST_CASE("both sides are equally wide, unless the puts have the arbitrage columns")
{
    // 201 pixels remain beside the strikes; each side gets 100 and the strikes take the odd one.
    OptionMeasures measures{.client = {0, 0, 301, 200}, .strikeWidth = 100};
    CHECK(LayOutOptionPane(measures).strikes == CRect(100, 0, 201, 200));
    measures.client.right = 400;
    measures.favoursPuts = true;
    CHECK(LayOutOptionPane(measures).puts == CRect(200, 0, 400, 200));
}
