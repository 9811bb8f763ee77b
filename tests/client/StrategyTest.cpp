// Option strategies: choosing one, sending its orders and tracking it.
#include "app/FrameMgrInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/records/OptionValues.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/xml/XmlDoc.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/StandardButtons.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeDesk.h"
#include "trade/strategy/views/StrategyRecordEditSetting.h"
#include "trade/strategy/views/ViewStrategyDeal.h"
#include "trade/strategy/views/ViewStrategyTrack.h"

#include <json/reader.h>

using namespace std::chrono_literals;

namespace {

using Deal = CViewStrategyDeal;

// The values are the second number of the pair that OpenTradeView takes, next to the group 502.
enum Tab { Bullish = 0, Custom = 4, DealTab = 5, TrackTab = 6 };
// The position of the tile in the gallery. A tile has two buttons with ids in a row, the first to
// choose it and the second to compare it.
constexpr int bullCallSpread = 2;

// Fixture of the cases below. The client sits in an optional so that a case can end it and start
// another on the same data folder, which shows what has really been saved. References to views die
// with the client, and copies such as vectors of orders do not.
struct Strategies {
    Strategies()
    {
        // Orders go out without a confirmation box, so a text that Send returns is a real message.
        // Cases that need the confirmation switch it on again.
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
        DealMgr()->SetLookUpPauses({});
    }

    template <class View = CViewBase>
    View& Open(Tab tab) const
    {
        // The cast to a reference throws if the tab holds another kind of view, so a wrong pair of
        // tab and type ends the case right here.
        View& view = dynamic_cast<View&>(*client->Frame().GetTradeDesk()->OpenTradeView({502, tab}));
        PumpMessages();
        return view;
    }

    Deal& QuickSelect(int tile) const
    {
        // Choosing buttons have even offsets: tile 2 is the first id plus 4, and plus 5 would open
        // its comparison.
        Click(*Open(Bullish).GetDescendantWindow(CStrategyTiles::ID_FIRST_BUTTON + 2 * tile));
        return Open<Deal>(DealTab);
    }

    // Runs `act`, agrees to all questions, and returns the texts of all boxes that come up meanwhile.
    static CString ReadMessages(const std::function<void()>& act)
    {
        CString said;
        // The observer acts on the idle message of a modal loop, so it answers boxes while `act`
        // is still held up inside them.
        const CMessageObserver boxes(WM_KICKIDLE, [&](const MSG&) {
            auto* box = dynamic_cast<CDialog*>(CWnd::GetInnermostModal());
            // Yes is tried before OK, so questions are agreed to. A box with neither button stays
            // open, for a handler of the case to deal with.
            for (const int answer : {IDYES, IDOK}) {
                if (!box || !box->GetDlgItem(answer))
                    continue;
                // The text has to be collected before EndDialog, after which the window is on its
                // way out. If no box came up, the result is empty, which the cases read as "sent
                // without a word".
                for (const PaintedText& text : GetPaintedTexts(*box))
                    said += text.text;
                return box->EndDialog(answer);
            }
        });
        act();
        PumpMessages();
        return said;
    }

    // Reverses all legs of a tracked strategy, even those that the account does not seem to hold.
    static void ReverseAll(CViewStrategyTrack& track)
    {
        const CMessageObserver boxes(WM_KICKIDLE, [&](const MSG&) {
            // Answers just boxes that have a Yes button, and drops their texts.
            if (auto* box = dynamic_cast<CDialog*>(CWnd::GetInnermostModal()); box && box->GetDlgItem(IDYES))
                box->EndDialog(IDYES);
        });
        track.SendMessage(WM_COMMAND, CViewStrategyTrack::ID_SEND_REVERSED);
        PumpMessages();
    }

    static CString Send(Deal& deal)
    {
        return ReadMessages([&] { deal.SendMessage(WM_COMMAND, Deal::ID_SEND); });
    }

    // Types into a cell without pressing Enter.
    static void Enter(Deal& deal, int row, int column, cstr text)
    {
        CVeltReportCtrl& legs = deal.GetReport();
        const std::vector<ColumnSpan> spans = legs.GetColumnSpans();
        // The column is looked up by its item index, as its place on the screen may be another
        // one. It has to be in sight: the result of the search is used without a check.
        const auto span = std::ranges::find(spans, column, [](const auto& s) { return s.column->GetItemIndex(); });
        Click(legs, span->CellIn(legs.GetRowRect(row)).TopLeft() + CSize(8, 8));
        TypeText(text);
    }

    static void ChooseAccount(Deal& deal, int account)
    {
        auto* accounts = deal.GetDlgItemAs<CComboBox>(Deal::ID_ACCOUNTS);
        accounts->SetCurSel(account);
        // SetCurSel does not notify the parent window, so the message that a user's choice would
        // send is sent here.
        accounts->SendControlEvent(CBN_SELCHANGE);
        PumpMessages();
    }

    static Path UserFolder() { return GetConfig().GetPersonFolder("demo"); }
    // Builds a new manager from the user's folder at each call, so it shows what the file holds
    // and not what the running client has in memory. It reads the folder of "demo", so cases with
    // another login ask GetStrategyMgr instead.
    static std::vector<CStrategyHistoryRec> OnDisk() { return CStrategyMgr(UserFolder()).GetRecords(); }

    // Declared before the client, so the folder outlives it, also when a case resets and refills
    // the optional.
    CFreshDataFolder folder;
    std::optional<CTestClient> client{std::in_place};
};

}  // namespace

TEST_CASE_FIXTURE(Strategies, "a strategy goes from the gallery to the broker, and is on disk at once")
{
    Deal& deal = QuickSelect(bullCallSpread);
    const std::vector<COrder> legs = deal.GetAnalysed().legs;
    REQUIRE(legs.size() == 2);
    // Leg 0 is sold and leg 1 is bought. If they stood at 80 and 120, the most that can be lost
    // would be (120 - 80) * 50 = 2000.
    CHECK(deal.GetAnalysed().result.value().stat.maxRisk == doctest::Approx((legs[1].price - legs[0].price) * 50));

    CHECK(Send(deal) == "");
    REQUIRE(OnDisk().size() == 1);
    const std::vector<CStrategyUnit> tracked = OnDisk()[0].units;
    REQUIRE(tracked.size() == 2);
    for (int leg = 0; const CStrategyUnit& unit : tracked) {
        CHECK(unit.prodId == legs[leg].prodId);
        // The index moves on in this second check, after the first has used it. A sold leg has a
        // negative volume in the record.
        CHECK(unit.vol == GetSignedVolume(legs[leg++]));
    }
    CHECK(Open<Deal>(DealTab).GetReport().GetRowCount() == 0);

    // The strategy that is found below can have come from the disk alone, as the client that sent
    // it is gone. `deal` must not be used from here on; `legs` is a copy and stays good.
    client.reset();
    client.emplace();
    CViewStrategyTrack& track = Open<CViewStrategyTrack>(TrackTab);
    CHECK(track.GetReport().GetRowCount() == 2);
    CHECK(track.GetTotalProfit());
    ReverseAll(track);
    const std::vector<COrder> closing = Open<Deal>(DealTab).GetAnalysed().legs;
    REQUIRE(closing.size() == 2);
    CHECK(closing[0].prodId == legs[0].prodId);
    // Leg 0 was sold, so closing it means buying the same contract.
    CHECK(closing[0].bs == NyT_BS::Buy);
}

TEST_CASE_FIXTURE(Strategies, "the lists of what was sent have room for the user's letters")
{
    // The font has to be set before the view opens, so that the view is laid out with it.
    GetSysParam().DefaultFont = 32;
    CViewStrategyTrack& track = Open<CViewStrategyTrack>(TrackTab);
    for (const char* title : {"建立日期", "口數", "商品名稱"})
        CHECK_MESSAGE(ShowsText(track, title), title);
}

TEST_CASE_FIXTURE(Strategies, "no leg goes while a number of one can't be read")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // In each round the first text must be refused, named in the message and left in the cell. The
    // second replaces it by a number in full-width digits, which has to be understood. Were it
    // not, the two orders at the end would not come.
    for (const auto& [column, unread, meant] :
         {std::tuple(CDealRow::Volume, "2.5", "２"), {CDealRow::Price, "1e3", "１０"}}) {
        Enter(deal, 0, column, unread);
        CHECK(Send(deal).Contains(unread));
        CHECK(ShowsText(deal, unread));
        CHECK(CountOrdersAtBroker() == 0);
        // This entry is not confirmed either. The next click, or the sending after the loop, has
        // to take it over.
        Enter(deal, 0, column, meant);
    }
    Send(deal);
    CHECK(CountOrdersAtBroker() == 2);
}

TEST_CASE_FIXTURE(Strategies, "a tracked leg costs what it was filled at, not its limit")
{
    Deal& deal = QuickSelect(bullCallSpread);
    auto& bought = static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(1));
    // The limit lies 20 above the price, so the leg can be filled for less. The record first holds
    // the limit, and the wait below ends when the lower price of the fill has replaced it.
    const double limit = bought.GetOrder().price + 20;
    bought.SetLimit(limit);
    Send(deal);
    REQUIRE(OnDisk().size() == 1);
    REQUIRE(OnDisk()[0].units.size() == 2);
    CHECK(PumpUntil([&] { return OnDisk()[0].units[1].price < limit; }));
}

TEST_CASE_FIXTURE(Strategies, "a late fill finds its leg after others of the strategy were deleted")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // With a limit of 1 for both legs, the one that is sold is filled at once, and the one that is bought is not.
    CXTPReportRecords& legs = *deal.GetReport().GetRecords();
    for (const auto& leg : legs)
        static_cast<CDealRow&>(*leg).SetLimit(1);
    Send(deal);
    const auto store = GetStrategyMgr();
    std::vector<CStrategyUnit>& units = store->FindByKey(store->GetRecords().at(0).key)->units;
    REQUIRE(units.size() == 2);
    // With the sold leg gone, the resting one moves from index 1 to index 0. A fill that was
    // matched by position would now miss it.
    units.erase(units.begin());
    // A price of 0.9 is below the limit of 1, so the resting purchase is filled, and the recorded
    // price must change from 1.
    CEmbeddedServices::Shared()->Do("price " + units[0].prodId + " 0.9 5");
    CHECK(PumpUntil([&] { return OnDisk()[0].units[0].price != 1; }));
}

TEST_CASE_FIXTURE(Strategies, "an edited strategy keeps what was filled meanwhile, and the legs that are left")
{
    const auto store = GetStrategyMgr();
    const auto& options = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front();
    const CStrategyUnit gone{options.at(0).id, 1, 10, "a"}, filled{options.at(1).id, 2, 19.123456, "b"};
    store->FindOrAddStrategy("edited", 20250303).units = {gone, filled};
    store->Save();
    CVeltReportCtrl& list = Open<CViewStrategyTrack>(TrackTab).GetReport();
    const std::vector<ColumnSpan> columns = list.GetColumnSpans();
    // The column with the edit button is found by its item index, whatever its place in the list.
    const auto edit = std::ranges::find_if(
        columns, [](const ColumnSpan& span) { return span.column->GetItemIndex() == CTrackDetailRec::Edit; });
    WhenModal([&](CWnd& sheet) {
        // While the sheet stands open, one leg is deleted and the price of the other changes from
        // 19.123456 to 18, as a late fill would do it. Finishing the sheet without an edit must
        // not write its older copy back.
        store->FindByKey("edited")->units = {filled};
        store->FindByKey("edited")->units[0].price = 18;
        store->Save();
        sheet.SendMessage(WM_COMMAND, ID_WIZFINISH);
    });
    Click(list, edit->CellIn(list.GetRowRect(0)).CenterPoint());
    REQUIRE(OnDisk().at(0).units.size() == 1);
    CHECK(OnDisk()[0].units[0].price == 18);
    CHECK(OnDisk()[0].units[0].vol == 2);
}

TEST_CASE_FIXTURE(Strategies, "a tracked leg may have cost nothing, and a bad figure leads back to the legs")
{
    constexpr int ID_LEGS = 6948, costColumn = 1, quantityColumn = 2;
    const CStrategyUnit leg{TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front().at(0).id, 1, 10,
                            "a"};
    // Types into one cell of the sheet and finishes. Returns what the boxes said and the edited
    // record, which is empty if the sheet had to be cancelled.
    const auto edited = [&](int column, cstr typed) {
        CString said;
        std::optional<CStrategyHistoryRec> result;
        WhenModal([&](CWnd& sheet) {
            auto& legs = dynamic_cast<CVeltReportCtrl&>(*sheet.GetDescendantWindow(ID_LEGS));
            // Here the column is a position among the visible ones, not an item index as in Enter.
            Click(legs, legs.GetColumnSpans()[column].CellIn(legs.GetRowRect(0)).TopLeft() + CSize(8, 8));
            TypeText(typed);
            said = ReadMessages([&] { sheet.SendMessage(WM_COMMAND, ID_WIZFINISH); });
            // After a complaint the focus has to be in the list of legs or in the field inside it,
            // so that the user can correct the figure at once.
            CHECK((said.empty() || legs.IsChild(CWnd::GetFocus()) || legs.HasFocus()));
            // Closes a sheet that has refused the figure and is still open; without it the call
            // below would not return.
            sheet.PostMessage(WM_COMMAND, IDCANCEL);
        });
        result = EditStrategyRecord({.units = {leg}}, client->Frame());
        return std::pair(said, result);
    };
    CHECK(edited(costColumn, "0").second.value().units.at(0).price == 0);
    CHECK(edited(quantityColumn, "many").first.Contains("many"));
}

TEST_CASE_FIXTURE(Strategies, "nothing leaves when it cannot be noted on the disk first")
{
    Deal& deal = QuickSelect(bullCallSpread);
    const Path file = UserFolder() / "StrategyLegs.xml";
    std::filesystem::remove(file);
    // Writing a file below this path makes a folder with the name of the legs' file, and so the
    // client can no longer write that file.
    REQUIRE(WriteFileAtomically(file / "in the way", ""));
    CHECK(Send(deal).Contains("委託未送出"));
    CHECK(OnDisk().empty());
    REQUIRE(deal.GetReport().GetRowCount() == 2);
    // The legs have to be free again after the failure, or the second sending at the end could not
    // take them.
    CHECK(!static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(0)).IsLocked());
    // The obstacle is a folder with something in it, which a plain remove would not delete.
    std::filesystem::remove_all(file);
    CHECK(Send(deal) == "");
}

TEST_CASE_FIXTURE(Strategies, "a tracked leg that the account does not hold is marked until it is filled")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // With a limit of 1 for both legs, the one that is sold is filled at once, and the one that is bought is not.
    CXTPReportRecords& legs = *deal.GetReport().GetRecords();
    for (const auto& leg : legs)
        static_cast<CDealRow&>(*leg).SetLimit(1);
    // The contract is read before the sending, because the rows leave the view with it.
    const CString contract = static_cast<CDealRow&>(*legs.GetAt(1)).GetOrder().prodId;
    Send(deal);
    CViewStrategyTrack& track = Open<CViewStrategyTrack>(TrackTab);
    const auto isMarked = [&] { return ShowsText(track, "帳上庫存不足"); };
    CHECK(PumpUntil(isMarked));
    // A price of 0.9 is below the limit of 1, so the waiting purchase is filled and the mark has
    // to go.
    CEmbeddedServices::Shared()->Do("price " + contract + " 0.9 5");
    CHECK(PumpUntil([&] { return !isMarked(); }));
}

TEST_CASE_FIXTURE(Strategies,
                  "a leg that was never filled counts for nothing, and is reversed only when the user says so")
{
    Deal& deal = QuickSelect(bullCallSpread);
    CXTPReportRecords& legs = *deal.GetReport().GetRecords();
    for (const auto& leg : legs)
        static_cast<CDealRow&>(*leg).SetLimit(1);
    const COrder sold = static_cast<CDealRow&>(*legs.GetAt(0)).GetOrder();
    const COrder resting = static_cast<CDealRow&>(*legs.GetAt(1)).GetOrder();
    // The case depends on this order of the legs: record 0 is sold and filled at once, record 1 is
    // bought and rests.
    REQUIRE(sold.bs == NyT_BS::Sell);
    Send(deal);
    CViewStrategyTrack& track = Open<CViewStrategyTrack>(TrackTab);
    REQUIRE(PumpUntil([&] { return ShowsText(track, "帳上庫存不足"); }));
    const auto& row = static_cast<CTrackDetailRec&>(*track.GetReport().GetRecords()->GetAt(0));
    // The total has to equal the profit of the filled leg alone.
    CHECK(track.GetTotalProfit() == GetUnrealizedProfit(row.GetLegs().at(0)));
    CHECK(track.GetAnalysed().legs.size() == 1);
    // Without the purchase there is just a sold call left, whose loss has no upper end. If the
    // resting leg were counted, the risk would be limited.
    CHECK(track.GetAnalysed().result.value().stat.isRiskUnlimited);

    // With No, just the filled leg is reversed and one order results; with Yes, the resting one is
    // reversed too, which makes two.
    for (const auto& [key, count] : {std::pair('N', 1), {'Y', 2}}) {
        WhenModal([&, answer = key](CWnd& question) {
            // The question has to name the leg in doubt, and not the one that is held.
            CHECK(ShowsText(question, resting.FormatSymbolString()));
            CHECK(!ShowsText(question, sold.FormatSymbolString()));
            PressKey(answer, WithAlt);
        });
        track.SendMessage(WM_COMMAND, CViewStrategyTrack::ID_SEND_REVERSED);
        PumpMessages();
        const std::vector<COrder> closing = Open<Deal>(DealTab).GetAnalysed().legs;
        REQUIRE(closing.size() == count);
        CHECK(closing[0].prodId == sold.prodId);
        CHECK(closing[0].bs == NyT_BS::Buy);
        Open(TrackTab);
        // The second round sends from the same view, so it has to wait until the view is ready
        // again.
        REQUIRE(PumpUntil([&] { return track.GetDlgItem(CViewStrategyTrack::ID_UPDATE)->IsWindowEnabled(); }));
    }
}

TEST_CASE_FIXTURE(Strategies, "a refused leg stays, is not tracked, and joins the others when it is sent again")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // One of the two orders is refused, so a single sending gives both outcomes, and the message
    // has to tell of both.
    CEmbeddedServices::Shared()->Do("order refuse 9 NoRoom 1");
    const CString said = Send(deal);
    CHECK(said.Contains("NoRoom"));
    CHECK(said.Contains("委託成功"));
    REQUIRE(deal.GetReport().GetRowCount() == 1);
    REQUIRE(OnDisk().size() == 1);
    CHECK(OnDisk()[0].units.size() == 1);

    // The leg sent later joins the record of the first one: still one strategy, now with two legs,
    // not a second strategy with one.
    Send(deal);
    REQUIRE(OnDisk().size() == 1);
    CHECK(OnDisk()[0].units.size() == 2);
}

TEST_CASE_FIXTURE(Strategies, "legs that are kept do not go again by mistake")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // With this box ticked the legs stay in the view after the sending. That is what makes a
    // second sending by mistake possible.
    deal.CheckDlgButton(Deal::ID_KEEP_ORDERS, TRUE);
    SUBCASE("by a press on and on")
    {
        // Three presses follow one another while the legs stand there, and together they may lead
        // to one strategy.
        for (int press = 0; press < 3; ++press) {
            const auto now = std::chrono::steady_clock::now();
            const CSeenPicture picture(now, now);
            Send(deal);
        }
    }
    SUBCASE("by one who has heard that they are in doubt")
    {
        // The answer to an order is lost, so the client can't tell at first whether it has
        // arrived. The second sending comes after the legs were found and tracked, and must not
        // double them.
        CEmbeddedServices::Shared()->Do("order drop 1");
        Send(deal);
        REQUIRE(PumpUntil([] { return !OnDisk().empty(); }));
        Send(deal);
    }
    CHECK(OnDisk().size() == 1);
    CHECK(deal.GetReport().GetRowCount() == 2);
}

TEST_CASE_FIXTURE(Strategies, "legs are kept only for the user who wants it")
{
    // The choice is made as "demo". The loop looks as "demo2" first, who must not inherit it, and
    // then as "demo" again, who must get it back.
    Click(*Open<Deal>(DealTab).GetDlgItem(Deal::ID_KEEP_ORDERS));
    for (const auto& [user, keeps] : {std::pair("demo2", false), {"demo", true}}) {
        LogInAs(user);
        CHECK(Open<Deal>(DealTab).IsDlgButtonChecked(Deal::ID_KEEP_ORDERS) == keeps);
    }
}

TEST_CASE_FIXTURE(Strategies,
                  "legs without an answer are tracked once they are found at the broker, also after a cut line")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // The first look-up comes after 200 ms. That leaves time to cut the line before it.
    DealMgr()->SetLookUpPauses({200ms, {}, {}});
    CEmbeddedServices::Shared()->Do("order drop 1");
    Send(deal);
    CEmbeddedServices::Shared()->Do("line off");
    // 400 ms is twice the pause, so the first look-up falls into the time without a line. The legs
    // can then be found just if the client looks again after the line is back.
    const auto lookedUp = std::chrono::steady_clock::now() + 400ms;
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() > lookedUp; }));
    CEmbeddedServices::Shared()->Do("line on");
    REQUIRE(PumpUntil([&] { return !OnDisk().empty() && OnDisk()[0].units.size() == 2; }));
    CHECK(Open<Deal>(DealTab).GetReport().GetRowCount() == 0);
}

TEST_CASE_FIXTURE(Strategies,
                  "legs that are lost, edited and sent again are asked about, and tracked when they still come")
{
    Deal& deal = QuickSelect(bullCallSpread);
    // The orders reach the broker so late that the look-ups end without finding them, and both
    // legs are given up as missing.
    CEmbeddedServices::Shared()->Do("habit late-orders 5000");
    Send(deal);
    const auto isMissing = [](const StrategyLeg& leg) { return leg.order.sendState == SendState::Missing; };
    REQUIRE(PumpUntil([&] { return std::ranges::all_of(GetLegStore()->GetLegs(), isMissing); }));
    CEmbeddedServices::Shared()->Do("habit off");
    Enter(deal, 0, CDealRow::Price, "1000");
    // ReadMessages agrees to the question whether to send although the first orders may have been
    // filled.
    CHECK(Send(deal).Contains("可能已經成立"));
    CHECK(CountOrdersAtBroker() == 2);
    CHECK(Open<Deal>(DealTab).GetReport().GetRowCount() == 0);
    // Two orders from the second sending and two late ones from the first make four tracked legs.
    // The lost ones must still find their strategy, although the legs were edited in between.
    CHECK(PumpUntil([&] { return OnDisk().at(0).units.size() == 4; }));
    CHECK(CountOrdersAtBroker() == 4);
}

TEST_CASE_FIXTURE(Strategies, "after a kill in the middle of a sending the legs are looked up, not sent again")
{
    // Stands in for the confirmation, which comes after the legs were written to disk and before
    // the orders leave. What the file holds at that moment is what a killed client would leave
    // behind.
    struct Prompts : IOrderPrompts {
        void Confirm(const OrderArray&, OrderAction, CWnd*, std::stop_token, const std::function<void()>& send) override
        {
            // The copy has to be taken before send(), which changes the state of the legs.
            legs = *ReadFile(file);
            send();
        }
        void ShowProblem(cstr, CWnd*) override {}

        const Path file = UserFolder() / "StrategyLegs.xml";
        std::string legs;
    };
    const auto prompts = std::make_shared<Prompts>();
    DealMgr()->SetPrompts(prompts);
    // Confirm is asked just when confirmations are not skipped, so the setting of the fixture is
    // taken back.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(false);
    Send(QuickSelect(bullCallSpread));
    // The client has to be gone before the files are exchanged, or it could write its own state
    // over them.
    client.reset();
    // Without the history the new client knows nothing of a sent strategy, so the record checked
    // at the end can come from the look-up alone.
    std::filesystem::remove(prompts->file.parent_path() / "StrategyHistory.xml");
    SUBCASE("from his own file")
    {
        REQUIRE(WriteFileAtomically(prompts->file, prompts->legs));
    }
    SUBCASE("from the layout, where the legs of all users used to lie")
    {
        // The user's own file has to go, so that the legs can be found just in the layout.
        std::filesystem::remove(prompts->file);
        const Path file = GetConfig().GetUserDataFolder() / "TarnConfig-KORVAN.xml";
        CXmlDoc layout, legs;
        REQUIRE(layout.LoadFile(file));
        REQUIRE(legs.LoadString(prompts->legs));
        layout.GetRoot().child("GroupDoc").first_child().append_copy(legs.GetRoot());
        REQUIRE(layout.SaveFile(file));
    }

    client.emplace();
    // The new client does not have the pauses that the fixture set for the first one.
    DealMgr()->SetLookUpPauses({});
    Deal& deal = Open<Deal>(DealTab);
    CHECK(PumpUntil([&] { return deal.GetReport().GetRowCount() == 0; }));
    REQUIRE(OnDisk().size() == 1);
    // Two legs on record, and none left in the view: the orders sent before the kill were found at
    // the broker.
    CHECK(OnDisk()[0].units.size() == 2);
}

TEST_CASE_FIXTURE(Strategies, "no leg is sent when one was deleted while the confirmation stood open")
{
    struct Prompts : IOrderPrompts {
        void Confirm(const OrderArray&, OrderAction, CWnd*, std::stop_token, const std::function<void()>& send) override
        {
            // Takes the last leg out of the shared store while the confirmation is open, and then
            // agrees to orders that still include it.
            std::vector<StrategyLeg> legs = GetLegStore()->GetLegs();
            legs.pop_back();
            GetLegStore()->SetLegs(legs, {});
            send();
        }
        void ShowProblem(cstr text, CWnd*) override { said += text; }

        CString said;
    };
    const auto prompts = std::make_shared<Prompts>();
    DealMgr()->SetPrompts(prompts);
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(false);
    Deal& deal = QuickSelect(bullCallSpread);
    Send(deal);
    CHECK(prompts->said.Contains("已被刪除"));
    // Nothing may leave, not even the leg that is still there: one leg alone would be another
    // strategy than the one confirmed.
    CHECK(CountOrdersAtBroker() == 0);
    REQUIRE(deal.GetReport().GetRowCount() == 1);
    // The leg that is left must not stay locked by the sending that was broken off.
    CHECK(!static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(0)).IsLocked());
}

TEST_CASE_FIXTURE(Strategies, "legs are the same in all main frames, so that those that were sent stand ready in none")
{
    client->Command(FrameCommand::NewTradeFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    Deal& deal = QuickSelect(bullCallSpread);
    CTradeDesk& otherDesk = *client->Frame(1).GetTradeDesk();
    auto& other = dynamic_cast<Deal&>(*otherDesk.OpenTradeView({502, DealTab}));
    REQUIRE(other.GetAnalysed().legs.size() == 2);

    // A change in the second window has to show in the first, as both views show the same legs.
    other.SendMessage(WM_COMMAND, Deal::ID_ALL_MARKET);
    CHECK(deal.GetAnalysed().legs.at(0).priceType == NyT_PT::Market);
    // The first sending brings two orders, one of them refused, and leaves one leg in both
    // windows. Sending that leg from the other window makes the third order and empties both.
    CEmbeddedServices::Shared()->Do("order refuse 9 NoRoom 1");
    Send(deal);
    REQUIRE(other.GetReport().GetRowCount() == 1);
    Send(other);
    CHECK(deal.GetReport().GetRowCount() == 0);
    CHECK(CountOrdersAtBroker() == 3);  // the broker also counts the order that he has refused
}

TEST_CASE_FIXTURE(Strategies, "a press in one window does not send legs that it has just changed in another")
{
    client->Command(FrameCommand::NewTradeFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    Deal& deal = QuickSelect(bullCallSpread);
    auto& other = dynamic_cast<Deal&>(*client->Frame(1).GetTradeDesk()->OpenTradeView({502, DealTab}));
    // The typed 4 is not confirmed. The click in the other window takes the focus out of the cell,
    // and by that the press itself changes the legs that it would send.
    Enter(deal, 0, CDealRow::Volume, "4");
    // The first press therefore sends nothing. The second finds the legs unchanged and sends both,
    // after a question that is answered with Yes.
    for (const int orders : {0, 2}) {
        // This lets earlier changes grow old, so that the first press is held back for the change
        // that it makes itself.
        std::this_thread::sleep_for(CSeenPicture::timeToAim);
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        if (orders == 2)
            WhenModal([](CWnd&) { PressKey('Y', WithAlt); });
        Click(*other.GetDlgItem(Deal::ID_SEND));
        CHECK(CountOrdersAtBroker() == orders);
    }
}

TEST_CASE_FIXTURE(Strategies, "a tracked strategy is closed on the account that holds it, whichever is chosen by then")
{
    LogInAs("several");
    // Asks the store of the user who is logged in, as OnDisk reads the folder of "demo".
    const auto accountsOfStrategies = [] {
        std::vector<CString> accounts;
        for (const CStrategyHistoryRec& strategy : GetStrategyMgr()->GetRecords())
            accounts.push_back(strategy.units.at(0).accountId);
        return accounts;
    };
    // The account is chosen before the legs are picked, so that they belong to account 0. Account
    // 1 is chosen after the sending, and from then on the two differ.
    ChooseAccount(Open<Deal>(DealTab), 0);
    Deal& first = QuickSelect(bullCallSpread);
    for (const auto& leg : *first.GetReport().GetRecords())
        static_cast<CDealRow&>(*leg).SetLimit(1);  // the sale is filled at this limit, while the purchase waits
    Send(first);
    ChooseAccount(Open<Deal>(DealTab), 1);
    CViewStrategyTrack& others = Open<CViewStrategyTrack>(TrackTab);
    // The orders belong to the account that has sent them, not to the one that is chosen now.
    CHECK(PumpUntil([&] { return ShowsText(others, "帳上庫存不足"); }));
    const auto& row = static_cast<CTrackDetailRec&>(*others.GetReport().GetRecords()->GetAt(0));
    // The sold leg counts as held although account 1 is chosen, because the holdings are looked up
    // on the account of the strategy.
    CHECK(row.CountHeld(0) == 1);
    ReverseAll(others);
    client->Frame().GetTradeDesk()->OpenTradeView({500, 0});  // closes the views of the group that was open
    client->Command(FrameCommand::NewTradeFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    auto& inOtherFrame = dynamic_cast<Deal&>(*client->Frame(1).GetTradeDesk()->OpenTradeView({502, DealTab}));
    // The reversed legs bring their own account along: a new frame shows account 0, not the 1 that
    // was chosen last.
    CHECK(inOtherFrame.GetDlgItemAs<CComboBox>(Deal::ID_ACCOUNTS)->GetCurSel() == 0);
    Deal& deal = QuickSelect(bullCallSpread);  // a new order goes to the chosen account
    deal.SendMessage(WM_COMMAND, Deal::ID_TICK_ALL);
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    CHECK(Send(deal).Contains("SIM0-1000003"));  // the list of accounts can't show two, so the question names them
    // The first strategy and its reversal lie on account 0, the new one on account 1.
    CHECK(accountsOfStrategies() == std::vector<CString>{"SIM0-1000003", "SIM0-1000003", "SIM0-1000004"});
    CViewStrategyTrack& track = Open<CViewStrategyTrack>(TrackTab);
    // Strategies on two accounts can't be reversed in one go, and the message has to say so.
    CHECK(ReadMessages([&] {
              track.SendMessage(WM_COMMAND, CViewStrategyTrack::ID_SEND_REVERSED);
          }).Contains("不同帳號"));
}

TEST_CASE_FIXTURE(Strategies, "a comparison that stands open keeps its month when that has ended")
{
    WhenModal([](CWnd& comparison) {
        constexpr int listId = 26089;
        const auto isOf = [&](cstr month) {
            return static_cast<CListCtrl&>(*comparison.GetDlgItem(listId)).GetItemText(0, 0).Contains(month);
        };
        // The near month is March until the clock is moved past its end, to 20 March.
        CHECK(PumpUntil([&] { return isOf("3月"); }));
        CEmbeddedServices::Shared()->Do("time 20250320-090000");
        CEmbeddedServices::Shared()->Do("step 5");
        // The date has to have arrived in the client first, or the check below would see an
        // unchanged month for the wrong reason.
        REQUIRE(PumpUntil([] { return NyDGetServerDate() == 20250320; }));
        CHECK(isOf("3月"));
        comparison.PostMessage(WM_COMMAND, IDCANCEL);
    });
    // An odd offset opens the comparison of a tile: 2 * 2 + 1 = 5 for the bull call spread.
    Click(*Open(Bullish).GetDescendantWindow(CStrategyTiles::ID_FIRST_BUTTON + 2 * bullCallSpread + 1));
}

TEST_CASE_FIXTURE(Strategies, "a comparison reckons anew with the range that the user expects")
{
    WhenModal([](CWnd& comparison) {
        constexpr int ranges = 1121, recalculate = 740;
        const auto read = [&] {
            CString figures;
            for (const PaintedText& text : GetPaintedTexts(comparison))
                figures += text.text + " ";
            // Just the text from this heading on is compared, which keeps the part above it out of
            // the result.
            return figures.substr(figures.find("損益兩平點"));
        };
        const CString before = read();
        comparison.SetDlgItemText(ranges, "0.5");
        comparison.SendMessage(WM_COMMAND, recalculate);
        CHECK(read() != before);
        comparison.PostMessage(WM_COMMAND, IDCANCEL);
    });
    Click(*Open(Bullish).GetDescendantWindow(CStrategyTiles::ID_FIRST_BUTTON + 1));
}

TEST_CASE_FIXTURE(Strategies, "the index chosen in the table of figures stays chosen while days are typed")
{
    constexpr int ID_DAYS = 719, ID_NUMBERS = 7016, chosen = 3;
    Deal& deal = QuickSelect(bullCallSpread);
    auto& numbers = dynamic_cast<CXTPReportControl&>(*deal.GetDescendantWindow(ID_NUMBERS));
    CWnd& days = *deal.GetDescendantWindow(ID_DAYS);
    const CString all = days.GetWindowText();
    // Row 3 is chosen before the days are changed, as the new figures could set the choice back.
    numbers.SetFocusedRow(numbers.GetRow(chosen));
    // The second text is the one that stood there at first, so the table ends with the same input
    // as it began, after two changes.
    for (cstr typed : {CString("1"), all})
        days.SetWindowText(typed);
    CHECK(numbers.GetFocusedRow()->GetIndex() == chosen);
}

TEST_CASE_FIXTURE(Strategies, "a strategy is chosen, compared and handed over by keys alone")
{
    // The keys go to the window around the tiles, so it gets the focus and not a single button.
    Open(Bullish).GetDescendantWindow(CStrategyTiles::ID_FIRST_BUTTON)->GetParent()->SetFocus();
    // One step down and two to the right lead to the tile of the bull call spread, whose name the
    // comparison has to show.
    for (const UINT key : {VK_DOWN, VK_RIGHT, VK_RIGHT})
        PressKey(key);
    WhenModal([](CWnd& comparison) {
        CHECK(comparison.GetWindowText().Contains("買權多頭價差"));
        PressKey(VK_RETURN);
    });
    // The first Enter opens the comparison, and the one in the handler hands the legs over to the
    // deal view.
    PressKey(VK_RETURN);
    CHECK(Open<Deal>(DealTab).GetReport().GetRecords()->GetCount() == 2);
}

TEST_CASE_FIXTURE(Strategies, "a row is drawn with the account that has been chosen for it")
{
    LogInAs("several");
    Deal& deal = QuickSelect(bullCallSpread);
    for (const int account : {0, 1}) {
        ChooseAccount(deal, account);
        CHECK(ShowsText(deal.GetReport(), deal.GetDlgItem(Deal::ID_ACCOUNTS)->GetWindowText()));
    }
}

TEST_CASE_FIXTURE(Strategies,
                  "legs go to the account that stands above them, also when they are ticked after its choice")
{
    LogInAs("several");
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    Deal& deal = QuickSelect(bullCallSpread);
    // The legs have to stay after the first sending, so that the same ones can go to the second
    // account.
    deal.CheckDlgButton(Deal::ID_KEEP_ORDERS, TRUE);
    // The ticks are taken away before an account is chosen. In the loop they are set after the
    // choice, and the legs must still go to the account that is shown.
    deal.GetReport().CheckAllItems(false, Deal::TICK_COLUMN);
    const auto ordersOn = [](const char* account) {
        Json::Value books;
        // The reply begins with the two letters "ok", which are cut off before the rest is read as
        // JSON.
        REQUIRE(Json::Reader().parse(CEmbeddedServices::Shared()->Do("orders").substr(2), books));
        return books[account]["orders"].size();
    };
    // Each account is asked for its own two orders, so legs that went to the wrong one show as a
    // wrong count.
    for (const auto& [account, name] : {std::pair(1, "SIM0-1000004"), {0, "SIM0-1000003"}}) {
        ChooseAccount(deal, account);
        deal.SendMessage(WM_COMMAND, Deal::ID_TICK_ALL);
        CHECK(Send(deal) == "");
        CHECK(ordersOn(name) == 2);
        CHECK(deal.GetDlgItemAs<CComboBox>(Deal::ID_ACCOUNTS)->GetCurSel() == account);
    }
}

TEST_CASE_FIXTURE(Strategies, "positions that come into the list just before a press aren't ordered by it")
{
    // Orders at the market are filled at once and become the two positions that are asked for
    // later.
    for (const auto& leg : *QuickSelect(bullCallSpread).GetReport().GetRecords())
        static_cast<CDealRow&>(*leg).SetMarket();
    Send(Open<Deal>(DealTab));
    // Another strategy with a single leg stands in the view, so the change from one row to two
    // shows when the positions have come.
    Deal& deal = QuickSelect(0);
    REQUIRE(deal.GetReport().GetRowCount() == 1);
    Click(*deal.GetDlgItem(Deal::ID_HOLDINGS));
    REQUIRE(PumpUntil([&] { return deal.GetReport().GetRowCount() == 2; }));
    const auto came = std::chrono::steady_clock::now();
    // The count stands at 2 from the first sending. A press 200 ms after the rows came must add
    // nothing; one after 800 ms brings a question, and with Yes the count rises to 4.
    for (const auto& [wait, orders] : {std::pair(200, 2), {800, 4}}) {
        const CSeenPicture picture(came, came + std::chrono::milliseconds(wait));
        if (orders == 4)
            WhenModal([](CWnd&) { PressKey('Y', WithAlt); });
        Click(*deal.GetDlgItem(Deal::ID_SEND));
        CHECK(CountOrdersAtBroker() == orders);
    }
}

TEST_CASE_FIXTURE(Strategies, "a strategy comes from a file with all its legs or not at all")
{
    const CString listed = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front().at(0).id;
    CString text;
    // Strategy "a" has one contract that isn't listed, so its listed leg has to stay out as well.
    // Strategy "b" and the listed order without a strategy remain, which makes two rows.
    for (const auto& [id, side, strategy] : {std::tuple(CString("TXO22000A1.TF"), 'B', "a"),
                                             {listed, 'S', "a"},
                                             {listed, 'B', "b"},
                                             {"TXO22000A1.TF", 'B', ""},
                                             {listed, 'B', ""}})
        text += fmt::format("<Order Flags='1024' Deal='2' TT='6' Prod='{}' Vol='1' BS='{}' Strategy='{}'/>", id, side,
                            strategy);
    const Path file = GetConfig().GetUserRoot() / "Strategy" / "legs.xml";
    REQUIRE(MakeFolders(file.parent_path()));

    Deal& deal = Open<Deal>(DealTab);
    // An order with an offset that is not understood spoils the whole file: the message is about
    // its format, and no row comes in.
    const CString unknownOffset = "<Order Flags='1024' Deal='2' TT='6' Prod='" + listed + "' Vol='1' Offset='9'/>";
    for (const auto& [added, said, rows] : {std::tuple(unknownOffset, "匯入格式不合", 0), {"", "未匯入", 2}}) {
        REQUIRE(WriteFileAtomically(file, "<QrnOrdersFile><Orders>" + text + added + "</Orders></QrnOrdersFile>"));
        // The outer handler serves the choice of the file, the inner one the message that follows.
        // The bare file name is enough, because the dialog opens in the folder that was made
        // above.
        WhenModal([&](CWnd&) {
            WhenModal([&](CWnd& box) {
                CHECK(ShowsText(box, said));
                PressKey(VK_RETURN);
            });
            TypeText("legs.xml");
            PressKey(VK_RETURN);
        });
        deal.SendMessage(WM_COMMAND, Deal::ID_IMPORT);
        REQUIRE(deal.GetReport().GetRowCount() == rows);
    }
    // The one listed leg that had to stay out with its strategy is the single sale, so two
    // purchases prove that the right rows came in.
    for (const auto& leg : *deal.GetReport().GetRecords())
        CHECK(static_cast<CDealRow&>(*leg).GetOrder().bs == NyT_BS::Buy);
}

TEST_CASE_FIXTURE(Strategies, "positions replace the legs that stood there when they were asked for, not later ones")
{
    for (const auto& leg : *QuickSelect(bullCallSpread).GetReport().GetRecords())
        static_cast<CDealRow&>(*leg).SetMarket();
    Send(Open<Deal>(DealTab));
    Deal& deal = QuickSelect(0);
    // The answer is held back for 200 ms, which leaves time to add a leg after the positions were
    // asked for.
    CEmbeddedServices::Shared()->Do("delay query 200");
    Click(*deal.GetDlgItem(Deal::ID_HOLDINGS));
    const CSymbolInfoFutOpt& added = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front().at(0);
    deal.AddStrategyLegs({{MakeLegOrder(added, NyT_BS::Buy, 7)}});
    // Two positions and the leg added later make three. Four would mean that the old leg had
    // stayed, two that the new one had been lost.
    CHECK(PumpUntil([&] { return deal.GetReport().GetRowCount() == 3; }));
    CHECK(static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(0)).GetOrder().vol == 7);
}

TEST_CASE_FIXTURE(Strategies, "strikes move together up to the end of the chain, and rows outlast the view")
{
    Deal& deal = QuickSelect(bullCallSpread);
    const auto strikeOf = [&](int leg) { return FindStrategyContract(deal.GetAnalysed().legs.at(leg).prodId)->strike; };
    const int width = strikeOf(0) - strikeOf(1);
    // Moves the strikes up until a box says that there is no further step. The limit of 50 ends
    // the case if that box does not come.
    for (int step = 0; ReadMessages([&] { deal.SendMessage(WM_COMMAND, Deal::ID_STRIKES_UP); }).empty(); ++step)
        REQUIRE(step < 50);
    // At the end of the chain no leg may move alone, so the distance between the strikes is as it
    // was.
    CHECK(strikeOf(0) - strikeOf(1) == width);

    deal.SendMessage(WM_COMMAND, Deal::ID_ALL_MARKET);
    const CString highest = deal.GetAnalysed().legs[0].prodId;
    // Opening another group closes this view. The rows that come back must hold the contract, the
    // market price and the condition that goes with it.
    client->Frame().GetTradeDesk()->OpenTradeView({500, 0});
    const COrder restored = Open<Deal>(DealTab).GetAnalysed().legs.at(0);
    CHECK(restored.prodId == highest);
    CHECK(restored.priceType == NyT_PT::Market);
    CHECK(restored.cond == NyT_COND::ImmediateOrCancel);
}

TEST_CASE_FIXTURE(Strategies, "a new price leaves a leg that must not rest at that; one at the market may rest again")
{
    Deal& deal = QuickSelect(bullCallSpread);
    auto& leg = static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(0));
    deal.SendMessage(WM_COMMAND, Deal::ID_ALL_IOC);
    leg.SetLimit(100);
    // The condition was chosen for the limit order, so a new limit must not change it.
    CHECK(leg.GetOrder().cond == NyT_COND::ImmediateOrCancel);
    leg.SetMarket();
    leg.SetLimit(100);
    // An order at the market does not rest. Once it has a limit again it goes back to the whole
    // day, and the earlier choice is not brought back.
    CHECK(leg.GetOrder().cond == NyT_COND::RestOfDay);
}

TEST_CASE_FIXTURE(Strategies,
                  "a leg that is sent while its price is being typed goes with the condition that its row shows")
{
    Deal& deal = QuickSelect(bullCallSpread);
    deal.SendMessage(WM_COMMAND, Deal::ID_ALL_MARKET);
    for (int row = 0; row < 2; ++row) {
        // Just the purchase gets a limit, and a price of 1 is too low to be filled. The sale stays
        // at the market.
        if (static_cast<const CDealRow*>(deal.GetReport().GetRow(row)->GetRecord())->GetOrder().bs == NyT_BS::Buy)
            Enter(deal, row, CDealRow::Price, "1");
    }
    // The click ends the typing and sends at once, so the order has to carry the condition that
    // the row showed, which is immediate-or-cancel.
    Click(*deal.GetDlgItem(Deal::ID_SEND));
    CHECK(CountOrdersAtBroker() == 2);
    // an immediate-or-cancel order does not wait in the book
    CHECK(CString(CEmbeddedServices::Shared()->Do("orders")).Contains("\"cancelled\":1"));
}

TEST_CASE_FIXTURE(Strategies, "legs that are multiplied stay the same strategy, also at the most that one can have")
{
    Deal& deal = QuickSelect(bullCallSpread);
    static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(0)).SetVolume(3);
    // 3 and 1 become 27 and 9, then 243 and 81. The third time would give 2187 and 729, so the
    // factor is cut to keep the larger one within 999, and 999 to 333 is still three to one.
    for (int time = 0; time < 3; ++time) {
        WhenModal([](CWnd& menu) { REQUIRE(ClickText(menu, "9")); });
        Click(*deal.GetDlgItem(Deal::ID_MULTIPLY));
    }
    const std::vector<COrder> legs = deal.GetAnalysed().legs;
    CHECK(std::pair(legs.at(0).vol, legs.at(1).vol) == std::pair(999, 333));
}

TEST_CASE_FIXTURE(Strategies, "a quantity that was emptied is still empty when the view opens again")
{
    const auto firstOf = [](Deal& deal) -> CDealRow& {
        return static_cast<CDealRow&>(*deal.GetReport().GetRecords()->GetAt(0));
    };
    Deal& deal = QuickSelect(bullCallSpread);
    // A volume of 0 stands for an emptied cell. It must not turn into another number when the rows
    // are stored and read again.
    firstOf(deal).SetVolume(0);
    deal.SendMessage(WM_COMMAND, Deal::ID_ALL_MARKET);
    client->Frame().GetTradeDesk()->OpenTradeView({500, 0});
    Deal& again = Open<Deal>(DealTab);
    CHECK(firstOf(again).GetOrder().vol == 0);
    Send(again);
    CHECK(CountOrdersAtBroker() == 0);
}

TEST_CASE_FIXTURE(Strategies, "a leg without a price is named, and gives no figures")
{
    // A copy, so the prices set below do not touch the view.
    CAnaList model = QuickSelect(bullCallSpread).GetAnalysed();
    COrder& leg = model.legs[1];
    const struct {
        const char* when;
        double price, marketPrice;
        bool hasFigures;
    } cases[] = {{"no quote", 0, 0, false}, {"emptied", NO_DOUBLE, 100, false}, {"cost nothing", 0, 100, true}};
    // A price of 0 is a valid cost where the market has a price, and the mark of a missing one
    // where it has none. An emptied price gives no figures even with a quote.
    for (const auto& c : cases) {
        INFO(c.when);
        leg.price = c.price;
        leg.realPrice = c.marketPrice;
        model.result = AnalyseLegs(model.legs, 2, 10);
        CHECK(model.result.has_value() == c.hasFigures);
        // The leg is named exactly when the figures are missing.
        CHECK(model.DescribeWhatIsMissing().Contains(leg.prodName) != c.hasFigures);
    }
}

TEST_CASE_FIXTURE(Strategies, "positions that are still asked for are not said to be none")
{
    // The answer takes far longer than the case, so the view is seen while it is still waiting.
    CEmbeddedServices::Shared()->Do("delay query 60000");
    CHECK(ShowsText(*Open(TrackTab).GetDescendantWindow(CViewStrategyTrack::ID_TOTALS), "資料讀取中"));
}

TEST_CASE_FIXTURE(Strategies, "an option that ends today has the Greeks of the option table, and is worth its price")
{
    CEmbeddedServices::Shared()->Do("time 20250319-100000");
    PumpMessages();
    const CRuleBase rules;
    const int strike = rules.GetAtTheMoneyStrike(OptionMonth::Near).value();
    const COptSymbolList& contracts = *rules.GetChain(OptionMonth::Near).nearMonth;
    // The result is used without a check, so the chain must contain a call at this strike.
    const auto& call = *std::ranges::find_if(contracts, [&](const auto& c) { return c.isCall && c.strike == strike; });
    const CHeldQuote option(call.id), index(INDEX_OPTIONS_ID);
    // The figures need a price for the option, so nothing is computed before it has come.
    REQUIRE(PumpUntil([&] { return option.GetPrice() > 0; }));

    COrder leg = MakeLegOrder(call, NyT_BS::Buy, 1);
    // With the theoretical price as its cost the option is neither cheap nor dear, so the expected
    // return has to be close to zero.
    leg.price = GetOptValue(*option.GetKey(), Field::TheoreticalPrice, *index.GetKey());
    REQUIRE(GetRemainingDays(leg) == 0);
    CAnaList model{.legs = {leg}, .result = AnalyseLegs({&leg, 1}, 2, 0)};
    const OptionCalcEng::Point& now = model.result->lines[0][model.FindPoint(index.GetPrice())];
    const auto inTable = [&](int field) {
        // The two ways of computing may differ by three percent.
        return doctest::Approx(GetOptValue(*option.GetKey(), field, *index.GetKey())).epsilon(0.03);
    };
    CHECK(now.delta == inTable(Field::Delta));
    CHECK(now.gamma == inTable(Field::Gamma));
    CHECK(now.theta == inTable(Field::Theta));
    // A twentieth of what was paid is allowed: for a price of 100 that is 100 * 50 / 20 = 250 on
    // 5000.
    CHECK(std::abs(model.result->stat.expectedReturn) < leg.price * 50 / 20);
}

TEST_CASE_FIXTURE(Strategies, "an expired contract leaves the history with a word")
{
    const CString live = CRuleBase().GetChain(OptionMonth::Near).nearMonth->front().id;
    const auto store = GetStrategyMgr();
    // One strategy on a contract that is long over and one on a listed one. Opening the view has
    // to drop just the first, name it, and write the result to disk.
    store->FindOrAddStrategy("old", 20200102).units = {{"TXO9000A0.TF", 1, 50}};
    store->FindOrAddStrategy("live", 20250303).units = {{live, 1, 50}};
    CHECK(ReadMessages([&] { Open(TrackTab); }).Contains("TXO9000A0"));
    REQUIRE(OnDisk().size() == 1);
    CHECK(OnDisk()[0].key == "live");
}

TEST_CASE_FIXTURE(Strategies, "a tracked strategy whose near leg has ended is not opened again without it")
{
    const std::vector<COptSymbolList>& months = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months;
    const CString ended = months[0].at(0).id, listed = months[1].at(0).id;
    const auto store = GetStrategyMgr();
    // The near month is sold and the next one bought. The view is opened while both still run, and
    // the clock is moved afterwards, so the strategy is already in sight when its near leg ends.
    store->FindOrAddStrategy("calendar", 20250303).units = {{ended, -1, 10, "a"}, {listed, 1, 20, "b"}};
    CViewStrategyTrack& track = Open<CViewStrategyTrack>(TrackTab);
    CEmbeddedServices::Shared()->Do("time 20250320-090000");
    REQUIRE(PumpUntil([&] { return !IsStrategyTradable(ended); }));
    CHECK(ReadMessages([&] { track.SendMessage(WM_COMMAND, CViewStrategyTrack::ID_SEND_SAME); }).Contains("已到期"));
    // The leg that is left must not come alone, as a purchase without the sale is another
    // strategy.
    CHECK(Open<Deal>(DealTab).GetReport().GetRowCount() == 0);
}

TEST_CASE_FIXTURE(Strategies, "after the last close of a month the next one is the near month")
{
    // One time shortly before the close on the last day of March's contracts, one shortly after
    // it. The near month moves from 3 to 4 and the far one from 4 to 5.
    for (const auto& [time, month] : {std::pair("20250319-132900", 3), {"20250319-133010", 4}}) {
        CEmbeddedServices::Shared()->Do(CString("time ") + time);
        CEmbeddedServices::Shared()->Do("step 5");
        PumpMessages();
        // Made anew in each round, after the clock has moved.
        const CRuleBase market;
        const StrategyChain chain = market.GetChain(OptionMonth::Near);
        CHECK(chain.nearMonth->front().month == month);
        CHECK(chain.farMonth->front().month == month + 1);
        CHECK(chain.miniFutures->month == month);
        CHECK(market.GetAtTheMoneyStrike(OptionMonth::Near));
        // Before the close the quick pick already passes over the month that is ending. After it,
        // the near month is the new one and is taken.
        CHECK(market.ChooseQuickPickMonth() == (month == 3 ? OptionMonth::Next : OptionMonth::Near));
    }
}

TEST_CASE_FIXTURE(Strategies, "the quick pick hands its suggestion to the deal view")
{
    constexpr int rangeBound = 1198;
    WhenModal([](CWnd& sheet) {
        // The sheet can't be finished before a bound was chosen, which gives it something to
        // suggest.
        CHECK(!sheet.GetDlgItem(ID_WIZFINISH)->IsWindowEnabled());
        Click(*sheet.GetDescendantWindow(rangeBound));
        CHECK(ShowsText(sheet, "買進勒式"));
        Click(*sheet.GetDlgItem(ID_WIZFINISH));
    });
    // One and a half pane widths from the left is the middle of the second pane: with a width of
    // 200 that is 300, between 200 and 400.
    Click(*Open(Custom).GetDlgItem(665), {CStrategyPane::size.cx * 3 / 2, 100});
    CHECK(Open<Deal>(DealTab).GetAnalysed().legs.size() == 2);
}
