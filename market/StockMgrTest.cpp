/*
 * Tests the stock manager and the lists, searches and text lookups around it against a test
 * market. A Client fixture supplies the market, opens lists and keeps the list ID that the manager
 * may have changed. Events are sent through the manager or caused by market commands, and
 * CListener windows record what reaches them. Where work is posted or runs on a worker, the test
 * has to pump messages before it checks the outcome.
 */
#include "market/StockMgr.h"

#include "app/settings/Config.h"
#include "app/symbols/SymbolText.h"
#include "market/StockList.h"
#include "market/SymbolSearchTask.h"
#include "market/testing/TestMarket.h"
#include "modules/login/TradeBoard.h"
#include "platform/core/ScopeExit.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

// Creates a message window and registers it with the manager in its constructor, so it hears
// events from then on. The handler runs first, and the message still goes on to CWnd.
class CListener : public CWnd {
public:
    explicit CListener(UINT message, std::function<void(WPARAM, LPARAM)> heard)
        : m_message(message)
        , m_heard(std::move(heard))
    {
        CreateMessageWindow();
        GetStockMgr()->AddNotifyWnd(m_hWnd);
    }

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == m_message)
            m_heard(wParam, lParam);
        return CWnd::WindowProc(message, wParam, lParam);
    }

    UINT m_message;
    std::function<void(WPARAM, LPARAM)> m_heard;
};

struct Client : CTestMarket {
    std::unique_ptr<CStockList> Open(ListType type, cstr id)
    {
        // The ID is a member, not a temporary, because CreateStockList can write a repaired ID
        // into it. Tests read listId after Open to see which list they really got.
        listId = CListID(type, id);
        return m_stocks.CreateStockList(listId);
    }

    CVELSymbolListMgr& lists = m_stocks.GetSymbolListMgr();
    CListID listId;
};

}  // namespace

TEST_CASE_FIXTURE(Client, "windows may come, go and die while an event passes")
{
    std::string heard;
    // These are optional so that the handler of `first` can destroy one window and create another
    // while the event is still being passed round.
    std::optional<CListener> removed, dead, added;
    CListener first(WM_QUOTE_EVENT, [&](WPARAM, LPARAM) {
        heard += 'f';
        // In one event the first listener removes itself and a later one, destroys a third, and
        // registers a new one.
        m_stocks.RemoveNotifyWnd(first.m_hWnd);
        m_stocks.RemoveNotifyWnd(removed->m_hWnd);
        dead.reset();
        added.emplace(WM_QUOTE_EVENT, [&](WPARAM, LPARAM) { heard += 'a'; });
    });
    removed.emplace(WM_QUOTE_EVENT, [&](WPARAM, LPARAM) { heard += 'r'; });
    dead.emplace(WM_QUOTE_EVENT, [&](WPARAM, LPARAM) { heard += 'd'; });
    const CListener last(WM_QUOTE_EVENT, [&](WPARAM, LPARAM record) { heard += record ? 'l' : '0'; });
    // `last` has registered itself in its constructor, so adding it again is refused.
    CHECK_FALSE(m_stocks.AddNotifyWnd(last.m_hWnd));

    m_stocks.SendMessage(WM_QUOTE_EVENT, NyDEvent::ServerTime);
    m_stocks.SendMessage(WM_QUOTE_EVENT, NyDEvent::ServerTime);
    // The first event gives "fl": the removed and the dead window are skipped, and the added one
    // has to wait. The second gives "la", since `first` is gone and `added` now follows `last`. An
    // 'l' instead of '0' also proves that a record came with the event.
    CHECK(heard == "flla");
    CHECK_FALSE(m_stocks.RemoveNotifyWnd(first.m_hWnd));
}

TEST_CASE_FIXTURE(Client, "the manager follows the line, and knows the user's exchanges")
{
    CHECK(m_stocks.IsRealTime());
    Do("line off");
    CHECK_FALSE(m_stocks.IsRealTime());
    Do("line on");
    CHECK(m_stocks.IsRealTime());

    CHECK(m_stocks.IsSymbolExchAuthorized("2330"));
    const VELS_NOTIFY logout{VelsNotify::Connection, VelsResult::LoggedOut};
    // The exchange rights depend on the login state: the same query that succeeded before the
    // logout event fails after it.
    m_stocks.SendMessage(WM_LOGIN_EVENT, logout.kind, ToParam(&logout));
    CHECK_FALSE(m_stocks.IsSymbolExchAuthorized("2330"));
}

TEST_CASE_FIXTURE(Client, "a login brings the user's own lists")
{
    // The person is kept in the global configuration, so it has to be reset even if a check ends
    // the test early.
    const ScopeExit nobody([] { GetConfig().SetPerson(""); });
    lists.AddSymbolList("A", "nobody's", "");
    GetConfig().SetPerson("anna");
    const VELS_NOTIFY login{VelsNotify::Connection, VelsResult::Accepted};
    m_stocks.SendMessage(WM_LOGIN_EVENT, login.kind, ToParam(&login));
    // List A was made while no person was set, so it is hidden from anna. It returns once the
    // person is empty again and another login event makes the manager read the lists.
    CHECK_FALSE(lists.FindList("A"));

    GetConfig().SetPerson("");
    m_stocks.SendMessage(WM_LOGIN_EVENT, login.kind, ToParam(&login));
    CHECK(lists.FindList("A"));
}

TEST_CASE_FIXTURE(Client, "a trade names every row of its symbol")
{
    lists.AddSymbolList("A", "甲", "2317.TW,2330.TW,線:,GONE.TW,2330");
    const std::unique_ptr<CStockList> list = Open(ListType::User, "A");
    // The separator takes no row, the unknown symbol keeps its row, and the bare code 2330 is
    // completed to 2330.TW. The separator's position 2 means that it stands before row 2, GONE.TW.
    CHECK(list->GetSymbolListIDs() == "2317.TW,2330.TW,GONE.TW,2330.TW");
    CHECK(list->GetSeparators().at(0).position == 2);
    CHECK(listId.GetName() == "甲");

    // Row 99 lies outside the list and must do no harm. Row 0 is left out, so it has no key
    // afterwards; row 2 is requested but has none either, because its symbol is unknown.
    const CUIntArray shown{1, 2, 3, 99};
    REQUIRE(list->RequestQuotes(&shown));
    list->LoadQuotes(&shown);
    CHECK_FALSE(list->GetStockKey(0));
    CHECK_FALSE(list->GetStockKey(2));

    CUIntArray rows;
    int answer = 0;
    const CListener pane(WM_QUOTE_EVENT, [&](WPARAM event, LPARAM record) {
        // One command may cause several notifications, so their answers are combined with OR
        // instead of keeping the last one.
        answer |= list->OnDataNotify(static_cast<int>(event), FromParam<const NyDNotify>(record), &rows);
    });
    Do("price 2330.TW " + list->GetStockKey(1)->GetFieldText(Field::Reference));
    // 2330.TW stands in rows 1 and 3, and a single trade has to report both.
    CHECK(rows == CUIntArray{1, 3});
    CHECK(answer == 0x10001);
}

TEST_CASE_FIXTURE(Client, "an edit goes round the separators and reaches the other panes")
{
    lists.AddSymbolList("A", "甲", "線:,2330.TW,又:,2317.TW");
    const std::unique_ptr<CStockList> list = Open(ListType::User, "A"), other = Open(ListType::User, "A");
    list->LoadQuotes();
    const CStockKey* symbol = list->GetStockKey(0);

    // Row numbers leave out the separators. The rows 2330, 2317 become 2330, 2412, 2317 by the
    // insertion, 2317, 2412, 2330 by the swap, 2317, TSE, 2330 by the replacement, and TSE, 2330
    // by the deletion.
    CHECK(list->InsertSymbol(0, CStockList::Place::After, "2412.TW"));
    CHECK(list->SwapSymbols(0, 2));
    CHECK(list->ReplaceSymbol(1, "TSE.TW"));
    CHECK(list->DeleteSymbol(0));
    CHECK(Join(lists.FindList("A")->entries, ",") == "線:,TSE.TW,又:,2330.TW");
    // The key moves with its symbol, here from row 0 to row 1, so a pointer to it stays good
    // through the edits.
    CHECK(list->GetStockKey(1) == symbol);
    // The other pane still holds the list as it was before these edits, so its own edit is refused
    // until it reloads.
    CHECK_FALSE(other->DeleteSymbol(0));

    const CListener pane(WM_LOGIN_EVENT, [&](WPARAM, LPARAM) { other->Reload(); });
    list->SaveSymbolList();
    PumpMessages();
    CHECK(list->IsCurrent());
    CHECK(other->GetSymbolListIDs() == "TSE.TW,2330.TW");
}

TEST_CASE_FIXTURE(Client, "an ID that names nothing is repaired")
{
    // An unknown user list is replaced by a group that has symbols, while an empty symbol list or
    // an unknown group gives a list without rows. A type out of range, or holdings when there are
    // none, gives null.
    CHECK(Open(ListType::User, "GONE")->GetCount() > 0);
    CHECK(listId.GetType() == ListType::Group);
    CHECK(Open(ListType::Symbols, "")->GetCount() == 0);
    CHECK(Open(ListType::Group, "GONE,TOO")->GetCount() == 0);
    CHECK_FALSE(Open(static_cast<ListType>(9), ""));
    CHECK_FALSE(Open(ListType::Holdings, ALL_HOLDINGS_LIST_ID));

    CListID gone(ListType::User, "GONE");
    CHECK(m_stocks.GetValidListID(gone));
    CHECK(gone.GetID() == FIRST_SYSTEM_LIST_ID);
    lists.SetEntries(FIRST_SYSTEM_LIST_ID, {"GONE.TW", "2317.TW"});
    CListID empty(ListType::User, "ID_1");
    // GONE.TW comes first in the system list but is passed over for 2317.TW. The ID handed in
    // stays as it was, unlike with GetValidListID.
    CHECK(m_stocks.GetValidSymbolID(&empty) == "2317.TW");
    CHECK(empty.GetID() == "ID_1");
    CHECK(m_stocks.CreateTitleList("GONE")->GetID() == "_1");
}

TEST_CASE_FIXTURE(Client, "holdings lists come and go with the trade service")
{
    VELSAddTS({"S", "service"});
    VELSAddTSAccount("S", {.kind = 1, .accountId = "001"});
    VELSSetTSStatus("S", TRUE);
    PumpMessages();
    // Once the service is on, an unknown holdings ID falls back to the list of all holdings.
    const std::unique_ptr<CStockList> all = Open(ListType::Holdings, "GONE");
    CHECK(listId.GetID() == ALL_HOLDINGS_LIST_ID);

    VELSSetAccountHolding("S", "001", 1, "2330.TW,2317.TW");
    PumpMessages();
    CHECK_FALSE(all->IsCurrent());
    // The list ID is the account's kind followed by its number: 1 and "001" give "1001".
    CHECK(Open(ListType::Holdings, "1001")->GetCount() == 2);

    VELSSetTSStatus("S", FALSE);
    PumpMessages();
    CHECK(lists.GetLists(ListType::Holdings).empty());
}

TEST_CASE_FIXTURE(Client, "typed text is resolved only when it leaves no doubt")
{
    // Case, outer blanks, full-width digits and variant characters make no difference, and a code
    // and a name may stand together if they agree.
    for (const char* typed :
         {"2330", " 2330.tw ", "台積電", "2330 台積電", "台積電(2330)", "２３３０", "臺積電", "台积电"})
        CHECK(ResolveSymbolText(typed) == "2330.TW");
    // the code that orders use for this contract, typed in lower case
    CHECK(ResolveSymbolText("txff4") == "FITXN06.TF");
    // Parts of a code or name are refused, as are two codes at once and a name whose code is
    // another: 鴻海 is 2317, not 2330.
    for (const char* typed : {"", "233", "台積", "鴻海(2330)", "2330 台積2412", "2330 2317"})
        CHECK_FALSE(ResolveSymbolText(typed));
    CHECK(GetSymbolDisplayText("2330.TW", ShownId::Yes) == "台積電(2330)");
    CHECK(GetSymbolDisplayText("GONE.TW") == "GONE.TW");
}

TEST_CASE_FIXTURE(Client, "a search runs on a worker and keeps to its exchanges")
{
    std::optional<CSearchResultParam> result;
    const CListener box(CSymbolSearchTask::WM_SYMBOLS_FOUND,
                        [&](WPARAM, LPARAM found) { result = *FromParam<CSearchResultParam>(found); });
    CSymbolSearchTask{.text = "t", .exchangeFilter = "FX"}.Start(box.m_hWnd, m_stocks.GetSymbolTableMgr());
    // The search ends on another thread, so messages are pumped until its result arrives. REQUIRE
    // stops the test before an empty result could be read.
    REQUIRE(PumpUntil([&] { return result.has_value(); }));
    CHECK(result->text == "t");
    CHECK(result->ids == std::vector<CString>{"TWD.FX"});

    // Run can be called directly, without a thread or window. The 51st symbol tells that there are
    // more than the 50 shown.
    CHECK(CSymbolSearchTask{"t"}.Run(m_stocks.GetSymbolTableMgr()).ids.size() == CSymbolSearchTask::SHOWN_RESULTS + 1);
    // Exchange 3 is not in the filter TW, so nothing is left to search.
    CHECK(CSymbolSearchTask{"t", "3", "TW"}.Run(m_stocks.GetSymbolTableMgr()).ids.empty());
}
