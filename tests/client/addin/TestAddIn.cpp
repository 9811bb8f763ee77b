// An add-in as others would make it. At each press of the key Pause it does the next of its `works` with the program.
// It writes down what came of it, for the test and in the program's log "WTrade".
#include "app/PluginInterface.h"
#include "platform/windows/Keys.h"
#include "platform/windows/Messages.h"
#include "trade/helpers/KeloLook.h"

namespace {

constexpr const char* share = "2330.TW";

// Entries of the add-in and of the quote module alike, each followed by a space, until TakeLog
// empties it.
std::string s_log;
IKeloApp* s_program = nullptr;

// Needs s_program, so nothing may be noted before KeloPluginInit has set it. An empty text still
// adds its space.
void Note(const std::string& text)
{
    s_log += text + " ";
    s_program->GetHelper().GetWTLogHelper().Log(IKeloLogHelper::Info, text);
}

class CWindow final : public IExtUIWindow {
public:
    void Show(bool show) override
    {
        m_isVisible = show;
        Note(show ? "show" : "hide");
    }
    bool IsVisible() const override { return m_isVisible; }
    bool CanShow() const override { return true; }
    // Holds one receiver, which it does not own: a second call replaces the first, and Unadvise
    // clears it whichever receiver is passed.
    void Advise(IExtUIWindowEvent* events) override { m_events = events; }
    void Unadvise(IExtUIWindowEvent*) override { m_events = nullptr; }
    // Must follow Advise, since m_events is null until then.
    void Close() { m_events->OnWindowEvent(this, IExtUIWindowEvent::Closed); }

private:
    bool m_isVisible = false;
    IExtUIWindowEvent* m_events = nullptr;
};

// One object receives quotes, results of commands and events of touch orders. It is static, so the
// pointers given to the program do not depend on the life of the window.
class CListener final : public NyDService::INyDServiceEvent,
                        public NyDCmdSvr::INyDCmdServiceEvent,
                        public IKeloQTEvent {
public:
    void OnQuoteEvent(const NyDNotify& notice) override
    {
        // Lets through just the ticks of the one share, so that other quotes do not get into the
        // log.
        if (notice.event != NyDEvent::SymbolTick || notice.symbol != share)
            return;
        const IKeloStockPool& pool = s_program->GetHelper().GetStockPool();
        CString price;
        // The index passed is the count of trades itself, not the count less one.
        pool.GetTickFieldString(share, TickSeries::Trades, pool.GetTickCount(share, TickSeries::Trades), Field::Last,
                                price);
        Note("trade " + price);
    }
    void OnCmdResult(int command, cstr symbols) override
    {
        Note(symbols);
        // The command is removed at its first result, so each sorting is noted once.
        s_program->GetCmdService().RemoveCommand(command);
    }
    void OnQTEvent(int event, std::vector<CTaskRecord>& tasks) override
    {
        // Each task makes an entry of its own: event 1 for 2330.TW begins with "touch1 2330.TW".
        for (const CTaskRecord& task : tasks)
            Note(fmt::format("touch{} {} {}", event, task.order.product, task.touchPrice));
    }
};

// Made in KeloPluginInit and deleted in KeloPluginFini. While it is null, the key Pause does
// nothing.
CWindow* s_window = nullptr;
CListener s_listener;
// Whether AddSymbol succeeded, so that KeloPluginFini removes the share just when it was added
// here.
bool s_isFollowing = false;

// Starts from the order that the program prepares for the share and changes the side and the price
// alone, so the other fields keep the program's values.
KeloOrderParam OrderAt(double price)
{
    KeloOrderParam order = s_program->GetTradeHelper().NewOrder(share);
    order.side = NyT_BS::Buy;
    order.price = price;
    return order;
}

// Each call that succeeds adds its word, so a missing word shows what failed. When all goes well
// the result is "page menu none object object object object colors", where "none" means that an
// empty symbol got no menu.
std::string OpenPage()
{
    std::string done;
    s_program->OnSymbolListChanged(true, "1");
    done += s_program->ExecuteSymbolFunction("2603.TW", IKeloApp::TrendPage) ? "page " : "";
    done += s_program->GetSymbolMenu(share) ? "menu " : "";
    done += s_program->GetSymbolMenu("") ? "" : "none ";
    for (const int kind : {IKeloApp::AlertMgr, IKeloApp::SymbolAlertMgr, IKeloApp::SymbolAlertData, IKeloApp::Util})
        done += s_program->GetObject(kind) ? "object " : "";
    return done + (s_program->GetColorSet().GetColor(0) == s_program->GetColorSet().GetColor(21) ? "" : "colors");
}

// The listener is registered even if the share could not be added, but "follows" needs both. From
// then on trades arrive in OnQuoteEvent.
std::string FollowTrades()
{
    s_isFollowing = s_program->GetHelper().GetStockPool().AddSymbol(share);
    return s_program->GetNyDService().Advise(&s_listener) && s_isFollowing ? "follows" : "";
}

// Asks for the unit of the same share in whole lots and in odd lots, and joins the two names
// without a space.
std::string NameUnit()
{
    const IKeloSymbleHelper& symbols = s_program->GetHelper().GetSymbleHelper();
    return symbols.GetVolUnitTypeString(NyT_DEAL::Securities, NyT_TT::WholeLots, share)
           + symbols.GetVolUnitTypeString(NyT_DEAL::Securities, NyT_TT::OddInSession, share);
}

std::string CheckPrice()
{
    const IKeloTradeHelper& trade = s_program->GetTradeHelper();
    return trade.OrderCheckErrorString(trade.IsOrderValid(OrderAt(941.3)), share);
}

std::string ReckonMargin()
{
    const IKeloTradeHelper& trade = s_program->GetTradeHelper();
    const double money = trade.CalcGuaranteeMoneyFutures(*trade.GetSampleSymbol(NyT_DEAL::Futures), 2);
    return trade.ConvertNumber(fmt::format("{}", money), 0);
}

// The dialog gets 2317.TW as the choice to begin with and the name is read from the same object
// afterwards. If it is declined the result is empty.
std::string AskForSymbol()
{
    SymbolChoice stock{"2317.TW"};
    return s_program->GetTradeHelper().SymbolDlgSearchStock(s_program->GetHelper().GetCurrentMainFrame(), stock)
               ? stock.name
               : "";
}

// Takes one order through its life: sent, given another price, cancelled. If all steps are
// accepted the result is the two prices and "cancelled". If the change of price is refused, it is
// the first price and "declined".
std::string SendAndCancel()
{
    const IKeloTradeHelper& trade = s_program->GetTradeHelper();
    KeloOrderParam order = OrderAt(901);
    order.price = trade.GetTableValue(order, -3);
    std::string done;
    for (const OrderAction action : {OrderAction::New, OrderAction::Price, OrderAction::Cancel}) {
        const std::vector<NyTP_ORDER_RESULT> results =
            trade.SendOrder(s_program->GetHelper().GetCurrentMainFrame(), {order}, action);
        // The list may be empty, so that is asked before its first result is read.
        if (results.empty() || results[0].state != SendState::Accepted)
            return done + "declined";
        done += action == OrderAction::Cancel ? "cancelled" : fmt::format("{} ", order.price);
        // SendOrder was given a copy, so the id has to be carried over for the next action to mean
        // the same order.
        order.oid = results[0].oid;
        order.price = trade.GetTableValue(order, -1);
    }
    return done;
}

std::string SendUnasked()
{
    KeloOrderParam order = OrderAt(s_program->GetHelper().GetNextTickPrice(share, false, 900));
    return std::to_string(s_program->GetTradeHelper().SendSpecialOrder({order}));
}

// Hands in one complete task and one that has just the product "none". The result is three values:
// what AddTasks returned, how many tasks are then found for the share, and what RemoveTasks
// returned.
std::string SetTouchOrder()
{
    std::vector<CTaskRecord> tasks = {{.order = OrderAt(0), .touchPrice = 950}, {.order = {.product = "none"}}};
    IMITHost& host = *s_program->GetMITHost();
    const int added = host.AddTasks(tasks);
    const std::size_t found = host.QueryTasks(tasks[0].order.accountId, share).size();
    // The key is not set above, so it is read from the list after AddTasks has had it.
    return fmt::format("{} {} {}", added, found, host.RemoveTasks({tasks[0].key}));
}

// "sorted" tells only that the command was started. The symbols themselves come to OnCmdResult and
// are noted there.
std::string SortSymbols()
{
    NyDCmdSvr::INyDCmdService& commands = s_program->GetCmdService();
    return commands.ResumeCommand(commands.CreateCommand({"2317.TW,2330.TW,2603.TW", Field::Last}, s_listener))
               ? "sorted"
               : "";
}

std::string Close()
{
    s_window->Close();
    return "closed";
}

// The order here is the order of the presses: the first opens the page, the eleventh closes the
// window and the twelfth begins again.
constexpr std::string (*works[])() = {OpenPage,      FollowTrades, NameUnit,      CheckPrice,
                                      ReckonMargin,  AskForSymbol, SendAndCancel, SendUnasked,
                                      SetTouchOrder, SortSymbols,  Close};

}  // namespace

#define EXPORTED extern "C" __attribute__((visibility("default")))

EXPORTED IExtUIWindow* KeloPluginInit(IKeloApp* program, IFrameMgr*)
{
    // Set first, because Note below already uses it.
    s_program = program;
    s_window = new CWindow;
    program->GetQTHelper().AddQTSink(&s_listener);
    Note("init " + program->GetHelper().GetQuoteFieldString(share, Field::Name));
    return s_window;
}

// Leaves its listener behind, as a careless add-in does.
EXPORTED void KeloPluginFini(IExtUIWindow* window)
{
    // The flag is cleared in the same step, so a second call would not remove the share again.
    if (std::exchange(s_isFollowing, false))
        s_program->GetHelper().GetStockPool().RemoveSymbol(share);
    // The program hands back the window that KeloPluginInit returned. The cast deletes it as the
    // type it was made as.
    delete static_cast<CWindow*>(window);
    s_window = nullptr;
    Note("fini");
}

EXPORTED int KeloPluginPreTranslateMessage(MSG* message)
{
    // Counts on for as long as the library stays loaded, even past KeloPluginFini. It is raised
    // before the work runs, so a Pause that arrives while a work shows its dialog would start the
    // following work.
    static std::size_t next = 0;
    if (!s_window || message->message != WM_KEYDOWN || message->wParam != VK_PAUSE)
        return 0;
    Note(works[next++ % std::size(works)]());
    return 1;
}

EXPORTED void KeloPluginUIAction(int action, int value)
{
    Note(fmt::format("action{} {}", action, value));
}

// Questions other than the version are answered by whether a user is named: 1 for "a", 0 for "".
// For these the user must not be null, as its first character is read.
EXPORTED double KeloPluginCmd(int question, const char* user)
{
    return question == PluginExport::Version ? 1.5 : *user ? 1 : 0;
}

// NyDQuoteInit is exported because this library also serves as the quote API module, whose calls it writes down.
EXPORTED int NyDQuoteInit(const char* programFolder)
{
    // Writes to s_log directly, as do the other calls of the quote module, because Note needs a
    // program that this role does not set.
    s_log += *programFolder ? "api " : "";
    return 1;
}

EXPORTED void NyDQuoteSetEnable(int enable)
{
    s_log += enable ? "on " : "off ";
}

EXPORTED void NyDQuoteSetSymbolCount(int count)
{
    s_log += std::to_string(count) + " ";
}

EXPORTED void NyDQuoteFini()
{
    s_log += "fini ";
}

// Gives out each entry once. The pointer refers to the static text and holds until the next call,
// which overwrites it.
EXPORTED const char* TakeLog()
{
    static std::string taken;
    taken = std::exchange(s_log, {});
    return taken.c_str();
}
