/*
 * Tests the trade views through real windows: how views are made from XML, how order rows step,
 * list and accept prices, and what the detail, error and quota windows show. Most cases run on a
 * paused market; the quota case logs in with a trading client and sends an order. Handlers for
 * modal windows are set with WhenModal before the action that opens the window, because that
 * action returns only after the window has closed. The row tests share OrderRow, whose cells
 * follow the order of Item.
 */
#include "modules/records/testing/PausedMarket.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"
#include "platform/controls/ListCtrl.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/WinApp.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/VeltReportCtrl.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/OrderWindows.h"
#include "ui/trade/QuotaDetail.h"
#include "ui/trade/StockTradeRec.h"
#include "ui/trade/ViewBase.h"

namespace {

constexpr UINT IDD_EMPTY_VIEW = 401;

// Writes each call it gets from the base class into m_diary, so that a test can check the calls
// and their order in one string.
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
    void DoActive(const DocViewSpecs&) override { m_diary += "active,"; }
};

// These make the two classes available under the names used in the XML. The second is a dialog and
// no view, to test that such a class is refused.
const MadeByName<CDiaryView> viewByName{"CDiaryView"};
const MadeByName<CDialog> dialogByName{"CNoView"};

std::unique_ptr<CViewBase> MakeView(cstr xml, const TradeViewPlace& place)
{
    CXmlDoc document;
    // Malformed XML ends the test here, so a null result means that CreateView itself has refused
    // the section.
    REQUIRE(document.LoadString(xml));
    return CViewBase::CreateView(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), place);
}

// The volume is in shares: the 2000 appear as 2 in the volume cell of a row for whole lots.
COrder StockOrder(char side, double price, int tradeType = NyT_TT::WholeLots)
{
    return {.tradeType = tradeType, .bs = side, .price = price, .vol = 2000, .prodId = "2330.TW"};
}

// The values are the positions of the cells in OrderRow and also index the column spans. All three
// orders must agree.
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

// Members are initialized in the order of their declaration, and each AddItem appends a cell.
// Moving a member therefore moves its cell to another column. The base class comes first, so
// GetOrder is already valid here.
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

// Accepts whatever is typed as a symbol, so that a futures id also gets through to the quota
// window's own check.
struct CTypedIds : CTradeServiceInterface {
    std::optional<Symbol> ResolveSymbol(CWnd* edit, CWnd*, cstr) override { return Symbol{edit->GetWindowText()}; }
};

// Leaves the black style switched on. Checks of colours that follow must read them from GetTheme
// instead of assuming a style.
void KeepPictures(CWnd& window, cstr name)
{
    for (const auto& [style, suffix] : {std::pair(ThemeStyle::White, "-white"), {ThemeStyle::Black, "-black"}}) {
        ApplyTheme(Theme::ForStyle(style));
        KeepPicture(window, name + suffix);
    }
}

}  // namespace

TEST_CASE("a view is made from its section and is brought up to date when first shown")
{
    CTestWindow host, owner;
    // A section without a class, and one whose class is not a view, both give null.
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
    // Data and properties arrive when the view is made, before it is shown. The second Activate
    // adds only "active", so the initial update runs once.
    CHECK(static_cast<CDiaryView&>(*view).m_diary == "data 3,orders,first,active,active,");
}

TEST_CASE("prices step on the product's grid and stop at the day's limits, volumes at the most allowed")
{
    CPausedMarket market;
    COrder order = StockOrder(NyT_BS::Buy, 0);
    // The row copies the order here, so the price types set below for finding the limits do not
    // reach it.
    const OrderRow row(order);
    order.priceType = NyT_PT::LimitUp;
    const double highest = COrderUtil::GetExpectedPrice(order);
    order.priceType = NyT_PT::LimitDown;
    const double lowest = COrderUtil::GetExpectedPrice(order);
    // The sums below count on a tick of 1, which holds for a price in this range.
    REQUIRE(lowest > 500);

    CHECK(row.GetTableValue(Price, lowest, 1) == lowest + 1);
    // A price between two ticks goes to the next valid one, not up by a whole tick to lowest +
    // 1.5.
    CHECK(row.GetTableValue(Price, lowest + 0.5, 1) == lowest + 1);
    // Two of the five steps reach the limit; the rest have no effect.
    CHECK(row.GetTableValue(Price, lowest + 2, -5) == lowest);
    CHECK(row.GetTableValue(Price, lowest, 3) == lowest + 3);
    CHECK(row.GetTableValue(Price, lowest, -1) == lowest);
    CHECK(row.GetTableValue(Price, highest, 1) == highest);
    // 0 is no price yet, so the result is the market's price and the direction of the step does
    // not matter.
    CHECK(row.GetTableValue(Price, 0, -1) == COrderUtil::GetFitPrice("2330.TW", NyT_BS::Buy));
    // 499 is already the most allowed.
    CHECK(row.GetTableValue(Volume, 499, 1) == 499);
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
    // Sells 350 shares as an odd lot. This second row is the one whose list must lack the market
    // price.
    COrder odd = StockOrder(NyT_BS::Sell, price, NyT_TT::OddInSession);
    odd.vol = 350;
    report.AddRecord(std::make_unique<OrderRow>(odd));
    report.AddRecord(std::make_unique<OrderRow>(StockOrder(NyT_BS::Buy, 0, NyT_TT::FixedPrice)));
    report.Populate();
    // The cell's rectangle in the row with this index. It is computed at each call, so it follows
    // the current layout.
    const auto priceCell = [&](int index) { return report.GetColumnSpans()[Price].CellIn(report.GetRowRect(index)); };
    // 2000 shares are 2 lots.
    CHECK(row.volume->GetValue() == 2);

    // The list is modal and the click below does not return until it is closed, so the handler has
    // to be ready first. Escape closes the list without a choice.
    WhenModal([](CWnd& list) {
        CHECK_FALSE(ShowsText(list, "市價"));
        PressKey(VK_ESCAPE);
    });
    Click(report, priceCell(1).BottomRight() - CSize(8, 8));
    // The same list in the first row, a whole-lot order, does offer the market price.
    WhenModal([](CWnd& list) { CHECK(ClickText(list, "市價")); });
    Click(report, priceCell(0).BottomRight() - CSize(8, 8));
    CHECK(row.price->GetKind() == NyT_PT::Market);
    KeepPictures(host, "order-rows");

    // The cell now shows the name of the type instead of a number. Typing over it must bring back
    // both the limit type and a value.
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
    // An order of 3000 shares, of which 1000 are filled at 899.5 and the remaining 2000 refused.
    NyTP_QUERYORDER_RECORD record;
    record.product = "2330";
    record.side = NyTP_Side::Buy;
    record.orderNo = "A0001";
    record.codeText = "額度不足";
    record.details = {{DetailAction::New, CPausedMarket::TODAY, 100001, 3000, 3000, 900},
                      {DetailAction::Fill, CPausedMarket::TODAY, 100502, 1000, 2000, 899.5},
                      {DetailAction::Refused, CPausedMarket::TODAY, 100800, 2000}};
    WhenModal([](CWnd& dialog) {
        // The number 100502 must appear as a time, volumes in lots instead of shares, and the
        // reason for the refusal as text.
        for (const char* text : {"A0001", "10:05:02", "899.5", "張", "額度不足"})
            CHECK_MESSAGE(ShowsText(dialog, text), text);
        KeepPictures(dialog, "order-detail");
        PressKey(VK_ESCAPE);
    });
    velTradeViewOpenDetail(&host, record);

    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "no line"));
        PressKey(VK_ESCAPE);
    });
    // Here the text that came with the error must be shown.
    velTradeViewOpenErrMsg(&host, {.resultCode = TradeError::NoConnection, .resultText = "no line"});
}

TEST_CASE("the price of two legs steps through zero, and a new row is marked")
{
    CPausedMarket market;
    CTestWindow host({760, 130});
    CVeltReportCtrl report;
    report.Create(WS_VISIBLE, host.GetClientRect(), &host, 1);
    CCustomReportHeader::InitHeader(report, columns);
    // A combination of two futures, starting at 1 so that two steps down pass through zero.
    OrderRow& row = *report.AddRecord(
        std::make_unique<OrderRow>(COrder{.dealType = NyT_DEAL::FuturesCombination,
                                          .tradeType = COrderUtil::TradeTypeOf(NyT_DEAL::FuturesCombination),
                                          .bs = NyT_BS::Buy,
                                          .price = 1,
                                          .vol = 1,
                                          .prodId = "FITXN06.TF",
                                          .prodId2 = "FITXN07.TF"}));
    report.Populate();
    const CRect cell = report.GetColumnSpans()[Price].CellIn(report.GetRowRect(0));
    // The mark is drawn in the row's top left corner, which is where the colour is read.
    row.SetSignal(true);
    report.RedrawControl();
    CHECK(GetShownColor(report, cell.TopLeft()) == GetTheme().accent);
    // Each click steps down once: from 1 to 0, then to -1. If 0 counted as a missing price, as it
    // does for a single product, the second click would jump to the market's price.
    for (const double price : {0, -1}) {
        Click(report, cell.BottomRight() - CSize(24, 3));
        CHECK(row.price->GetValue() == price);
    }
    CHECK(CVeltRecItemComboOffset(NyT_OFFSET::Close).GetCaption() == "平倉");
}

TEST_CASE("the quota window shows what the broker holds and lends, also of a typed symbol")
{
    // Comes before the client, which is given the data folder.
    CFreshDataFolder folder;
    CTradingClient client(DataFolder());
    CTestWindow host;
    CTypedIds symbols;
    COrder order = client.NewOrder("2330.TW", NyT_BS::Buy, client.PriceOf("2330.TW", NyT_PT::LimitUp), 7000);
    // Bought on margin, so that the credit line has an amount to show.
    order.orderType = NyT_OT::Margin;
    REQUIRE(client.Send(order));
    client.Do("step 30");

    WhenModal([](CWnd& dialog) {
        // The texts for both requests are the same and follow each other without a break, so when
        // the text changes, the credit has been answered too.
        CHECK(PumpUntil([&] { return dialog.GetDlgItemText(1152) != "查詢中..."; }));
        CHECK(ShowsText(dialog, "融資金額"));
        CHECK(ShowsText(dialog, "7,000"));
        // The label alone would also match an unused credit, so an amount of zero is ruled out.
        CHECK_FALSE(ShowsText(dialog, "融資金額 0 "));
        KeepPictures(dialog, "quota");
        // The first symbol is a stock that the account does not hold: the credit is still shown,
        // as it belongs to the account. The second is a future and is refused before a request is
        // sent.
        for (const auto& [typed, answer] : {std::pair("2317.TW", "融資金額"), {"FITXN03.TF", "請輸入證券商品"}}) {
            dialog.SetDlgItemText(1121, typed);
            // Enter reaches the dialog's OnOK, which keeps the window open.
            PressKey(VK_RETURN);
            const CString wanted = answer;
            CHECK_MESSAGE(PumpUntil([&] { return ShowsText(dialog, wanted); }), typed);
            // The rows of the first stock must be gone in both cases, also when the new symbol is
            // refused.
            CHECK_FALSE(ShowsText(dialog, "7,000"));
        }
        PressKey(VK_ESCAPE);
    });
    velTradeViewQuotaDetail(&host, order, symbols);

    // Without a login there is no account to ask for, so the window opens with that message and
    // sends nothing.
    client.TradeLogout();
    WhenModal([](CWnd& dialog) {
        CHECK(PumpUntil([&] { return ShowsText(dialog, "沒有可查詢"); }));
        PressKey(VK_ESCAPE);
    });
    velTradeViewQuotaDetail(&host, order, symbols);
}

TEST_CASE("a list's columns are fitted to titles and texts")
{
    CTestWindow host;
    CListCtrl list;
    list.Create(WS_VISIBLE | LVS_REPORT, host.GetClientRect(), &host, 1);
    // The starting width of 5 is too narrow for the title, so the checks can pass only if the
    // columns are widened.
    for (int column = 0; column < 3; ++column)
        list.InsertColumn(column, "title", LVCFMT_LEFT, 5);
    list.InsertItem(0, "a");
    list.SetItemText(0, 1, "a much longer text");
    CTradeUtility::AdjustListColWidth(list);
    // In column 0 the title is longer than the text "a"; in column 1 the text is longer than the
    // title. Together they show that the wider of the two decides.
    CHECK(list.GetColumnWidth(0) > list.GetFont()->GetTextWidth("title"));
    CHECK(list.GetColumnWidth(1) > list.GetFont()->GetTextWidth("a much longer text"));
}
