#include "panes/tick/grid/TickGrid.h"

#include "panes/tick/board/testing/ShownRows.h"
#include "tests/support/Testing.h"

#include <ranges>

namespace {

class CListingView : public CTickChildWnd {
public:
    void OnSymbolChanged() override
    {
        if (!m_grid.GetSafeHwnd())
            m_grid.Create(*this, {Field::ID, Field::Name, Field::Last, Field::ChangePercent});
        m_grid.MoveWindow({0, 0, 500, 200});
        m_grid.SetSymbolKeys({"2317.TW", "NONE.TW", "2330.TW", "FITXN06.TF"});
    }
    void OnNyDDataNotify(int event, const NyDNotify& record, bool) override { m_grid.OnNyDDataNotify(event, record); }

    CTickGrid m_grid;

protected:
    void Draw(CDC&) override {}
};

const TickView<CListingView> view{TickKind::ComparedSymbols};

CTickGrid& GridOf(CTestTickPane& pane)
{
    return static_cast<CListingView*>(pane.GetShownView(TickKind::ComparedSymbols))->m_grid;
}

// The first four characters of each code.
CString ShownOrder(CWnd& grid)
{
    CString order;
    for (const ShownRow& row : GetShownRows(grid) | std::views::drop(1))
        order += row[0].text.substr(0, 4) + " ";
    return order;
}

}  // namespace

TEST_CASE("clicks on a head sort down, up and back, and the cursor keeps its symbol")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::ComparedSymbols));
    CTickGrid& grid = GridOf(pane);
    Click(grid, grid.GetCellRect(2, 2).CenterPoint());

    // The contract has no decimals: its price is the highest, though not its integer.
    for (const char* order : {"FITX 2330 2317 NONE ", "NONE 2317 2330 FITX ", "2317 NONE 2330 FITX "}) {
        Click(grid, grid.GetColumn(2).rect.CenterPoint());
        CHECK(ShownOrder(grid) == order);
        CHECK(grid.GetSelectedSymbol() == "2330.TW");
    }
    CHECK(pane.GetTickSettings().m_compareGridSortedCol == 2);
    CHECK(pane.GetTickSettings().m_derivedGridSortedCol == -1);
}

TEST_CASE("rows follow their symbols, and a name has a tip")
{
    CTestMarket market;
    CTestTickPane pane("2317.TW", OnlyKind(TickKind::ComparedSymbols));
    CTickGrid& grid = GridOf(pane);
    pane.UpdateWindow();
    market.Do("price 2330.TW 987");
    CHECK(GetValueOf(grid, "台積電").text == "987.00");
    KeepPicture(grid, "tick-grid");

    TOOLINFO tip;
    CHECK(grid.OnToolHitTest(grid.GetCellRect(2, 2).CenterPoint(), &tip) == -1);
    CHECK(grid.OnToolHitTest(grid.GetCellRect(2, 1).CenterPoint(), &tip) >= 0);
    CHECK(tip.lpszText.find("現價　　 ： 987.00") != CString::npos);
}
