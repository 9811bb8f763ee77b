#include "settings/colors/SelectColorDlg.h"

#include "market/testing/TestMarket.h"
#include "modules/records/StockKey.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr COLORREF ORANGE = RGB(255, 128, 0);

COLORREF ColorOf(cstr id, int field)
{
    const auto symbol = GetStockMgr()->CreateStockKey(id);
    symbol->LoadQuote();
    return MakeQuoteCell(id, symbol.get(), field, CColorSet()).color;
}

CColorListCtrl& SamplesOf(CWnd& dialog)
{
    return dynamic_cast<CColorListCtrl&>(*dialog.GetDlgItem(CSelectColorDlg::IDC_COLORS));
}

}  // namespace

TEST_CASE("chosen colours reach the cells only with OK, and are stored")
{
    CTestMarket market;
    CTestWindow host;
    GetSysParam().Load(DataFolder());
    REQUIRE(LoadColorSets());
    market.Do("price 2330.TW 950");
    const CColorSet black;

    for (const int button : {IDCANCEL, IDOK}) {
        CHECK(ColorOf("2330.TW", Field::TotalVolume) == black.GetColor(Color::Text));
        WhenModal([&](CWnd& dialog) {
            SamplesOf(dialog).SelectItem(SamplesOf(dialog).FindItem("總量"));
            Click(*dialog.GetDlgItem(CSelectColorDlg::IDC_BY_TREND));
            KeepPicture(dialog, "field-colors");
            Click(*dialog.GetDlgItem(button));
        });
        CSelectFieldColorDlg(&host).DoModal();
    }
    WhenModal([&](CWnd& dialog) {
        SamplesOf(dialog).SetCellColor(SamplesOf(dialog).FindItem("ETF"), 1, ORANGE);
        KeepPicture(dialog, "symbol-colors");
        Click(*dialog.GetDlgItem(IDOK));
    });
    CSelectSymbolColorDlg(&host).DoModal();

    GetSysParam().ResetToDefaults();
    REQUIRE(GetSysParam().Reload());
    CHECK(ColorOf("2330.TW", Field::TotalVolume) == black.GetColor(Color::PriceUp));
    CHECK(ColorOf("0050.TW", Field::Name) == ORANGE);
    CHECK(ColorOf("2330.TW", Field::Name) == black.GetColor(Color::SymbolIDName));
}
