// An order that is begun before a bell and sent after it, in each window that orders. The clock changes no field, row,
// month or tick. It changes what the press does.
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/controls/Button.h"
#include "services/Session.h"
#include "tests/client/MultiOrderTesting.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/minitrade/MiniTradeDlg.h"
#include "trade/mit/TaskMgr.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/quickorder/LadderTesting.h"
#include "trade/strategy/views/ViewStrategyDeal.h"
#include "ui/trade/bars/FormControls.h"

namespace {

using Products = std::vector<CString>;

// A window in which the user orders.
struct OrderWindow {
    // The test owns its window through a pointer to this base, so deleting it needs a virtual
    // destructor.
    virtual ~OrderWindow() = default;
    virtual void Begin(const Products& products) = 0;  // enters all that comes before the press that sends
    virtual CString Read() = 0;                        // what stands in its fields or rows
    virtual void Send() = 0;
};

// One line for a row. The texts from before and after a bell are compared as a whole, so a change
// of any of these fields shows, and so does a row that was added, lost or moved.
CString DescribeRow(bool isTicked, const COrder& order)
{
    return fmt::format("{} {} {} {} {} {} {}\n", isTicked, order.prodId, order.prodName, order.bs, order.price,
                       order.vol, order.cond);
}

// The order form, and that of the mini window.
struct FormWindow : OrderWindow {
    // Takes a function and not a window, as the form is looked up anew at each use. The mini
    // window need not even exist when this object is made.
    explicit FormWindow(std::function<CWnd&()> getForm)
        : m_getForm(std::move(getForm))
    {
    }

    void Begin(const Products& products) override
    {
        REQUIRE(GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey(products[0]).get(), Field::Reference,
                                                  OrderClick::Double));
        Click(*m_getForm().GetDlgItem(FormControl::Buy));
        // Selecting all first makes the 3 replace whatever quantity the form had, also that left
        // from the bell before.
        m_getForm().GetDlgItem(FormControl::Quantity)->SetFocus();
        PressKey('A', WithControl);
        TypeText("3");
    }

    // Skips the controls that a form lacks, so one list of IDs serves both forms. The check state
    // is read as well, because the captions of Buy and Sell don't tell which is chosen. The Send
    // button is left out: its text may change with the clock.
    CString Read() override
    {
        using namespace FormControl;
        CString text;
        for (const int id :
             {Symbol, Name, Buy, Sell, PriceType, Price, Quantity, TradeType, Credit, Offset, Condition}) {
            const CWnd* control = m_getForm().GetDlgItem(id);
            const auto* button = dynamic_cast<const CButton*>(control);
            if (control)
                text += fmt::format("{} {}\n", control->GetWindowText(), button ? button->GetCheck() : 0);
        }
        return text;
    }

    void Send() override { Click(*m_getForm().GetDlgItem(FormControl::Send)); }

    std::function<CWnd&()> m_getForm;
};

// The list of several orders.
struct ListWindow : OrderWindow {
    explicit ListWindow(CMainFrame& frame)
        : m_desk(*frame.GetTradeDesk())
    {
    }

    void Begin(const Products& products) override
    {
        // One window serves all bells in turn, so rows left from the last one are removed first.
        // The order's key is copied because it goes with the order.
        for (const auto& tab : GetBucketOrderMgr()->GetAllTabs()) {
            while (!tab->GetOrders().empty())
                GetBucketOrderMgr()->RemoveOrder({}, tab->key, CString(tab->GetOrders().front().bucketKey));
        }
        // The first product decides the group and the trade type for all, so the products of one
        // bell must be of the same kind.
        const int dealType = COrderDraft::DealTypeOf(*COrderDraft::FindSymbol(products[0]));
        std::vector<COrder> orders;
        for (cstr product : products)
            orders.push_back(NewOrder(product, COrderUtil::TradeTypeOf(dealType)));
        // Lets the open views take in the removals before new orders arrive.
        PumpMessages();
        REQUIRE(m_desk.HandOverOrders(CTradeUtility::ArrayOf(orders)));
        // The view depends on the kind of product and is found here. Read and Send therefore need
        // a Begin before them, as the pointer is null until then.
        m_view =
            dynamic_cast<CViewTradeM*>(m_desk.OpenTradeView(DealTypeToGroupKind(dealType), TradeViewKind::OrderBucket));
        REQUIRE(m_view->GetRows().size() == products.size());
    }

    CString Read() override
    {
        CString text;
        for (const COrderRow* row : m_view->GetRows())
            text += DescribeRow(row->IsTicked(), row->GetOrder());
        return text;
    }

    void Send() override { Click(*m_view->GetDlgItem(CViewTradeM::SendTicked)); }

    CTradeDesk& m_desk;
    CViewTradeM* m_view = nullptr;
};

struct StrategyWindow : OrderWindow {
    explicit StrategyWindow(CMainFrame& frame)
        : m_view(dynamic_cast<CViewStrategyDeal&>(*frame.GetTradeDesk()->OpenTradeView({502, 5})))
    {
    }

    void Begin(const Products& products) override
    {
        // Drops the legs of the bell before, or the count of rows below would not match the
        // products.
        m_view.GetReport().GetRecords()->RemoveAll();
        std::vector<StrategyLeg> legs;
        for (cstr product : products)
            legs.push_back({MakeLegOrder(*FindStrategyContract(COrderDraft::FindSymbol(product)->id), NyT_BS::Buy, 1)});
        m_view.AddStrategyLegs(legs);
        REQUIRE(m_view.GetReport().GetRowCount() == std::ssize(products));
    }

    CString Read() override
    {
        CString text;
        for (const auto& row : *m_view.GetReport().GetRecords())
            text += DescribeRow(row->GetItem(CDealRow::Tick)->IsChecked(), static_cast<CDealRow&>(*row).GetOrder());
        return text;
    }

    void Send() override { Click(*m_view.GetDlgItem(CViewStrategyDeal::ID_SEND)); }

    CViewStrategyDeal& m_view;
};

// The price ladder. Its touch orders are set by a click beside a price.
struct LadderWindow : OrderWindow {
    enum Kind { AtMarket, Touch };

    LadderWindow(CQuickTradeDesk& desk, Kind kind)
        : m_desk(desk)
        , m_kind(kind)
    {
    }

    void Begin(const Products& products) override
    {
        // The desk is opened only the first time. After that the product is changed as a user
        // would do it, by typing the symbol over the old one.
        if (!std::exchange(m_isOpen, true))
            m_desk.Open(products[0]);
        CWnd& page = GetPage();
        Click(*page.GetDlgItem(FormControl::Symbol));
        PressKey('A', WithControl);
        TypeText(products[0]);
        PressKey(VK_RETURN);
        Click(*page.GetDlgItem(FormControl::FirstQuickQuantity));
    }

    CString Read() override
    {
        // These two are all that Begin enters here, as the price comes only with the press.
        return GetPage().GetDlgItemText(FormControl::Symbol) + "\n" + GetPage().GetDlgItemText(FormControl::Quantity);
    }

    void Send() override
    {
        if (m_kind == AtMarket)
            return Click(m_desk.Item(CQTPriceWnd4::BuyAtMarket));
        CQTVeltReportCtrl4& grid = m_desk.Grid();
        // Paints what is pending before the cell is looked for, so the click meets the ladder as
        // it now stands.
        grid.UpdateWindow();
        Click(grid, grid.FindCell(grid.GetAimedKeyPrice(NyT_BS::Buy), LadderColumn::TouchBuys).CenterPoint());
    }

    CWnd& GetPage() const { return static_cast<CQuickBarWnd4&>(m_desk.Item(CQuickTradeWnd4::QuickBar)).GetPage(); }

    CQuickTradeDesk& m_desk;
    const Kind m_kind;
    bool m_isOpen = false;
};

// A market whose nights pass, so that the clock can stop at any time of them.
struct MarketWithNights : CFreshDataFolder {
    // As the first base of Bells this runs before CQuickTradeDesk is constructed, so the setting
    // is already in the folder by then. The double parentheses are needed because doctest can't
    // take apart an expression with &&.
    MarketWithNights()
    {
        const Path folder = DataFolder() / "embedded";
        REQUIRE((MakeFolders(folder) && WriteFileAtomically(folder / "embedded.ini", "AlwaysOpen = 0\n")));
    }
};

struct Bells : MarketWithNights, CQuickTradeDesk {
    // With confirmations off, a question that still comes after a bell comes because of the bell.
    Bells() { DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true); }

    void MoveClock(cstr time) const
    {
        Do("time " + time);
        Do("step 5");
        // Date and time are compared as text, which works only with a fixed width: 9:00:10 is the
        // number 90010 and must be padded to 090010. A move back would pass at once, so the clock
        // has to be moved forward. The session must be live too, since a new day can bring a new
        // login.
        REQUIRE(PumpUntil([&] {
            return fmt::format("{}-{:06}", NyDGetServerDate(), NyDGetServerTime()) >= time && IsSessionLive();
        }));
        PumpMessages();
    }

    // Declines each question that `act` leads to. Then `words` must stand in one of them, or in a window.
    static void ExpectWords(cstr words, const std::function<void()>& act)
    {
        CString asked;
        // A modal dialog sends WM_KICKIDLE from its own loop when it has nothing to do, which lets
        // this run while `act` is still waiting. The texts are read before the box is ended, as
        // they can't be read afterwards.
        const CMessageObserver boxes(WM_KICKIDLE, [&](const MSG&) {
            if (auto* box = dynamic_cast<CDialog*>(CWnd::GetInnermostModal())) {
                for (const PaintedText& text : GetPaintedTexts(*box))
                    asked += text.text + " ";
                box->EndDialog(IDCANCEL);
            }
        });
        act();
        // A refusal may stand in a window instead of a question, so the visible top-level windows
        // are searched too.
        const bool isSaid = asked.Contains(words) || std::ranges::any_of(CWnd::GetTopLevelWindows(), [&](HWND window) {
                                CWnd* shown = CWnd::FromHandle(window);
                                return shown && shown->IsWindowVisible() && ShowsText(*shown, words);
                            });
        CHECK_MESSAGE(isSaid, words, " is not in: ", asked);
    }

    // A touch order becomes a task and not an order at the broker, so both are added and one
    // comparison serves all windows.
    static int CountOrders() { return CountOrdersAtBroker() + GetMITHost()->GetTaskCount(); }
};

}  // namespace

TEST_CASE_FIXTURE(Bells,
                  "no bell changes an order that is being entered, and the press after it asks, refuses or sends all")
{
    constexpr const char *sends = "", *ended = "此商品已到期", *closed = "交易時段", *noPrice = "尚無成交價";
    constexpr const char* none = nullptr;  // the window has no orders for the product
    // The table below holds references to these lists, so they must outlive it.
    const Products shares = {"2330.TW", "2317.TW"}, futures = {"FITXN*1.TF", "FITXN*2.TF"}, overseas = {"0005.HK"};
    // The times rise from row to row, as MoveClock can only wait for a later time. The four
    // columns at the end tell what each kind of window says: null leaves the bell out for it.
    const struct {
        const char *bell, *begun, *sent;
        const Products& products;
        const char *form, *strategy, *ladder, *touch;  // what the window says
    } bells[] = {
        {"change of the day", "20250303-100000", "20250304-085000", shares, "03/04 委託", none, sends, noPrice},
        {"opening bell", "20250304-085500", "20250304-090010", shares, sends, none, sends, sends},
        {"close of the shares", "20250304-132900", "20250304-133010", shares, "預約單 03/05", none, "預約單 03/05",
         closed},
        {"close of the futures", "20250304-134400", "20250304-134510", futures, "預約單 03/05", "預約單 03/05",
         "預約單 03/05", closed},
        {"close in Hong Kong", "20250305-155900", "20250305-160010", overseas, "預約單 03/06", none, none, none},
        {"last close of a contract", "20250319-132900", "20250319-133010", futures, ended, ended, ended, ended},
        {"day after the last", "20250416-132900", "20250417-085000", futures, ended, ended, ended, ended},
    };
    std::unique_ptr<OrderWindow> window;
    // Points to the column that applies. The order form, the mini window and the list of several
    // orders share `form`, and the other subcases choose their own.
    auto says = &std::remove_cvref_t<decltype(bells[0])>::form;
    using Bell = std::remove_cvref_t<decltype(bells[0])>;
    SUBCASE("order form")
    {
        window = std::make_unique<FormWindow>([this]() -> CWnd& {
            CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
            return dynamic_cast<CWnd&>(*bar.GetActiveTradeDlgInterface());
        });
    }
    SUBCASE("mini window")
    {
        // Has to be set before the first Begin, which then finds the order in the mini window.
        DealMgr()->GetTradeSetting()->entrySurface = CTradePriceSetting::MiniWindow;
        window = std::make_unique<FormWindow>([]() -> CWnd& {
            auto& dialog = dynamic_cast<CMiniTradeDlg&>(*CTradeWindows::Find(TradeWindowKind::MiniTrade));
            return dynamic_cast<CWnd&>(*dialog.GetOrderTab().GetActiveTradeDlgInterface());
        });
    }
    SUBCASE("list of several orders")
    {
        window = std::make_unique<ListWindow>(client.Frame());
    }
    SUBCASE("strategies")
    {
        window = std::make_unique<StrategyWindow>(client.Frame());
        says = &Bell::strategy;
    }
    SUBCASE("ladder")
    {
        window = std::make_unique<LadderWindow>(*this, LadderWindow::AtMarket);
        says = &Bell::ladder;
    }
    SUBCASE("touch orders")
    {
        window = std::make_unique<LadderWindow>(*this, LadderWindow::Touch);
        says = &Bell::touch;
    }
    // A run that enters no subcase, as when they are filtered out, has no window to test.
    if (!window)
        return;
    for (const Bell& bell : bells) {
        if (!(bell.*says))
            continue;
        INFO(CString(bell.bell));
        MoveClock(bell.begun);
        window->Begin(bell.products);
        // Read before the clock moves and again before the press, since sending may itself remove
        // rows. For the shares' close the order is begun at 13:29:00 and sent at 13:30:10, and in
        // between nothing in the fields may differ.
        const CString begun = window->Read();
        const int before = CountOrders();
        MoveClock(bell.sent);
        CHECK(window->Read() == begun);
        ExpectWords(bell.*says, [&] { window->Send(); });
        // Orders of earlier bells remain, so only the growth counts. Where words are expected the
        // question was declined and nothing may be added; where none are, the order must have
        // gone.
        CHECK((CountOrders() > before) == CString(bell.*says).empty());
    }
}

TEST_CASE_FIXTURE(Bells, "the button says at once that an order after hours would wait for the next day")
{
    using namespace FormControl;
    // Stops just short of 14:30, so the time passes while the form stands ready.
    MoveClock("20250304-142950");
    REQUIRE(GetOrderEntry()->PassQuoteToOrder(CStockMgr2::GetNewStockKey("2330.TW").get(), Field::Reference,
                                              OrderClick::Double));
    CWnd& form = dynamic_cast<CWnd&>(
        *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar()->GetActiveTradeDlgInterface());
    Click(*form.GetDlgItem(Buy));
    form.GetDlgItem(TradeType)->SetFocus();
    PressKey(VK_DOWN);
    CHECK(form.GetDlgItemText(Send) == "盤後買進 1 張");
    Do("step 6");
    // No key is pressed after the clock has moved on. The button has to change by itself, or the
    // user would read an order for today where the press makes one for the next day.
    CHECK(PumpUntil([&] { return form.GetDlgItemText(Send) == "預約盤後買進 1 張"; }));
}
