#include "modules/records/testing/PausedMarket.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/VeltReportCtrl.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/StockTradeRec.h"
#include "ui/trade/ViewBase.h"

namespace {

constexpr UINT IDD_EMPTY_VIEW = 401;

class CDiaryView : public CViewBase {
public:
    CDiaryView()
        : CViewBase(IDD_EMPTY_VIEW)
    {
    }

    CString m_diary;

private:
    void SetViewData(DWORD data) override { m_diary += fmt::format("data {},", data); }
    void DoPropExchange(IAttrSet& section) override { m_diary += section.GetText("Description").value_or("") + ","; }
    void OnInitialUpdate() override { m_diary += "first,"; }
    void DoActive() override { m_diary += "active,"; }
};

const MadeByName<CDiaryView> viewByName{"CDiaryView"};
const MadeByName<CDialog> dialogByName{"CNoView"};

std::unique_ptr<CViewBase> MakeView(cstr xml, const TradeViewPlace& place)
{
    CXmlDoc document;
    REQUIRE(document.LoadString(xml));
    return CViewBase::CreateView(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), place);
}

COrder StockOrder(char side, double price, int tradeType = NyT_TT::WholeLots)
{
    return {.tradeType = tradeType, .bs = side, .price = price, .vol = 2000, .prodId = "2330.TW"};
}

enum Item { Tick, Session, Credit, Side, Product, Volume, Price, Condition, Send };

constexpr PelmFieldReport columns[] = {
    {.item = Tick, .width = 36, .kind = ColumnKind::Ticks},
    {.item = Session, .captionId = 37517, .width = 100},
    {.item = Credit, .captionId = 37503, .width = 70},
    {.item = Side, .captionId = 37504, .width = 100},
    {.item = Product, .captionId = 37505, .width = 90},
    {.item = Volume, .captionId = 37506, .width = 90, .alignment = DT_RIGHT, .editable = true},
    {.item = Price, .captionId = 37520, .width = 120, .alignment = DT_RIGHT, .editable = true},
    {.item = Condition, .captionId = 37514, .width = 70},
    {.item = Send, .captionId = 37518, .width = 60},
};

struct OrderRow : CStockTradeRec {
    using CStockTradeRec::CStockTradeRec;

    CVeltRecItemCheck* tick = AddItem<CVeltRecItemCheck>(true);
    CVeltRecItemCombo* session = AddItem<CVeltRecItemComboTT>(GetOrder().tradeType);
    CVeltRecItemCombo* credit = AddItem<CVeltRecItemComboOT>(GetOrder().orderType);
    CVeltRecItemRadio* side = AddItem<CVeltRecItemRadioBS>(GetOrder().bs);
    CXTPReportRecordItem* product = AddItem<CXTPReportRecordItemText>(GetOrder().FormatSymbolString());
    CVeltRecItemVolume* volume = AddItem<CVeltRecItemVolume>(GetOrder());
    CVeltRecItemPrice* price = AddItem<CVeltRecItemPrice>(GetOrder());
    CVeltRecItemCombo* condition = AddItem<CVeltRecItemComboCond>(GetOrder().cond);
    CVeltRecItemButton* send = AddItem<CVeltRecItemButton>(CActionArgs{{6907, "送出"}});
};

}  // namespace

TEST_CASE("a view is made from its section and is brought up to date when first shown")
{
    CTestWindow host, owner;
    CHECK_FALSE(MakeView("<View-0/>", {host}));
    CHECK_FALSE(MakeView(R"(<View-0 Class="CNoView"/>)", {host}));

    const auto view =
        MakeView(R"(<View-2 Class="CDiaryView" Description="orders" Footer="7" NoTitle="1" ViewData="3"/>)",
                 {.parent = host, .index = 2, .owner = &owner});
    REQUIRE(view);
    CHECK(host.GetDlgItem(59650) == view.get());
    CHECK(view->GetOwner() == &owner);
    CHECK(view->GetFooterID() == 7);
    CHECK_FALSE(view->IsIndicatorEnabled());
    view->Activate();
    view->Activate();
    CHECK(static_cast<CDiaryView&>(*view).m_diary == "data 3,orders,first,active,active,");
}

TEST_CASE("prices step on the product's grid and stop at the day's limits, volumes at the most allowed")
{
    CPausedMarket market;
    COrder order = StockOrder(NyT_BS::Buy, 0);
    const OrderRow row(order);
    order.priceType = NyT_PT::LimitUp;
    const double highest = COrderUtil::GetExpectedPrice(order);
    order.priceType = NyT_PT::LimitDown;
    const double lowest = COrderUtil::GetExpectedPrice(order);
    REQUIRE(lowest > 500);

    CHECK(row.GetSteppedValue(Price, lowest, true) == lowest + 1);
    CHECK(row.GetSteppedValue(Price, lowest + 0.5, true) == lowest + 1);
    CHECK(row.GetSteppedValue(Price, lowest, false) == lowest);
    CHECK(row.GetSteppedValue(Price, highest, true) == highest);
    CHECK(row.GetSteppedValue(Price, 0, false) == COrderUtil::GetFitPrice("2330.TW", NyT_BS::Buy));
    CHECK(row.GetSteppedValue(Volume, 499, true) == 499);
}

TEST_CASE("an order's row offers kinds of price that fit it, and typing returns to a limit")
{
    CPausedMarket market;
    CTestWindow host({760, 130});
    CVeltReportCtrl report;
    report.Create(WS_VISIBLE, host.GetClientRect(), &host, 1);
    CCustomReportHeader::InitHeader(report, columns);
    const double price = COrderUtil::GetFitPrice("2330.TW", NyT_BS::Buy);
    const OrderRow& row = *report.AddRecord(std::make_unique<OrderRow>(StockOrder(NyT_BS::Buy, price)));
    COrder odd = StockOrder(NyT_BS::Sell, price, NyT_TT::OddInSession);
    odd.vol = 350;
    report.AddRecord(std::make_unique<OrderRow>(odd));
    report.AddRecord(std::make_unique<OrderRow>(StockOrder(NyT_BS::Buy, 0, NyT_TT::FixedPrice)));
    report.Populate();
    const auto priceCell = [&](int index) { return report.GetColumnSpans()[Price].CellIn(report.GetRowRect(index)); };
    CHECK(row.volume->GetValue() == 2);

    WhenModal([](CWnd& list) {
        CHECK_FALSE(ShowsText(list, "市價"));
        PressKey(VK_ESCAPE);
    });
    Click(report, priceCell(1).BottomRight() - CSize(8, 8));
    WhenModal([](CWnd& list) { CHECK(ClickText(list, "市價")); });
    Click(report, priceCell(0).BottomRight() - CSize(8, 8));
    CHECK(row.price->GetKind() == NyT_PT::Market);
    KeepPicture(host, "order-rows");

    REQUIRE(ClickText(report, "市價"));
    TypeText("901");
    PressKey(VK_RETURN);
    CHECK(row.price->GetKind() == NyT_PT::Limit);
    CHECK(row.price->GetValue() == 901);
    REQUIRE(ClickText(report, "賣"));
    CHECK(row.side->GetValue() == NyT_BS::Sell);
}

TEST_CASE("an order's history shows each report in the screen's units, and a refusal its reason")
{
    CPausedMarket market;
    CTestWindow host;
    NyTP_QUERYORDER_RECORD record;
    record.product = "2330";
    record.side = NyTP_Side::Buy;
    record.orderNo = "A0001";
    record.codeText = "額度不足";
    record.details = {{DetailAction::New, CPausedMarket::TODAY, 100001, 3000, 3000, 900},
                      {DetailAction::Fill, CPausedMarket::TODAY, 100502, 1000, 2000, 899.5},
                      {DetailAction::Refused, CPausedMarket::TODAY, 100800, 2000}};
    WhenModal([](CWnd& dialog) {
        for (const char* text : {"A0001", "10:05:02", "899.5", "張", "額度不足"})
            CHECK_MESSAGE(ShowsText(dialog, text), text);
        KeepPicture(dialog, "order-detail");
        PressKey(VK_ESCAPE);
    });
    ShowOrderDetail(&host, record);

    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "no line"));
        PressKey(VK_ESCAPE);
    });
    ShowOrderError(&host, {.resultCode = TradeError::NoConnection, .resultText = "no line"});
}
