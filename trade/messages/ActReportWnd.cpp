/*
 * Takes in the broker's reports and tells the user through popups or the message centre, a light
 * and a sound. A pushed report is parsed, completed from the order's record and put into
 * m_pending; the first one posts WM_PENDING_REPORTS, whose handler empties the queue in one go,
 * filters it and passes the wanted reports to Show. ShowTradeFailWarning makes a report of its own
 * and calls Show directly. The light exists only after the first OnTradeAccounts, which also drops
 * the former user's data at logout.
 */
#include "trade/messages/ActReportWnd.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/ViewModes.h"
#include "modules/log/Log.h"
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/system/Sound.h"
#include "services/VelcMgr.h"
#include "services/trade/MgrNyT2.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/frame/TradeDesk.h"
#include "trade/messages/ReportRecords.h"
#include "ui/trade/OrderWindows.h"

namespace {

constexpr UINT IDW_REPORT = 825;
constexpr UINT WM_PENDING_REPORTS = WM_USER + 611;
constexpr DWORD leastSoundGapMs = 1000;

ReportOrigin OriginOf(const CMsgSymbol& symbol)
{
    return {GetMgrNyT2().GetTradeServiceId(symbol.serviceIndex), symbol.messageKey, symbol.displayText,
            symbol.accountKind};
}

// True when the user should be told of this report. The broker's configuration excludes some; while the main frames are
// hidden, only failures are shown.
bool CheckActReportFilter(const COrder& report)
{
    const int flags = report.report.flags;
    if (GetViewMode() != ViewMode::Normal && !HasFailed(report))
        return false;
    // Reports with either of these flags go further only if they failed.
    if ((flags & (MoreReportFlag::PreOrder | MoreReportFlag::OnlyWhenFailed)) && !HasFailed(report))
        return false;
    if (flags == 0)  // a report with an unknown code is only logged: the user could take it for a success
        MainLog().Error("Report code {} of {} is unknown", report.report.code, report.serviceId);
    // Flags are tested first, so a report with an unknown code never reaches the configuration. A
    // result of 0 or less hides the report.
    return flags != 0
           && GetActReportConfig(report.serviceId)
                      ->GetReportCodeShow(GetReportKind(report.dealType), report.report.code)
                  > 0;
}

// Failures are wanted whatever the options say. Otherwise alerts must be on, and so must the kind
// for each flag the report has: with ofOrders off and ofFills on, a report with Fill alone passes,
// and one with both flags doesn't. A report with neither flag depends on alerts alone.
bool IsWanted(const COrder& report, const ReportOptions& options)
{
    const int flags = report.report.flags;
    return HasFailed(report)
           || (options.alerts && (options.ofOrders || !(flags & ReportFlag::Order))
               && (options.ofFills || !(flags & ReportFlag::Fill)));
}

void ShowOrderDetail(const COrder& report)
{
    IMainFrame* const frame = GetMainFrame();
    IOrderEntry* const entry = frame ? GetOrderEntry(&frame->GetFrameWindow()) : nullptr;
    if (!entry)
        return;
    if (GetViewModes())
        GetViewModes()->SwitchDisplayMode(ViewMode::Normal);
    if (frame->GetFrameWindow().IsIconic())
        frame->GetFrameWindow().ShowWindow(SW_RESTORE);
    // Captures by value, the report included, because the call may run after this function has
    // returned.
    frame->ActWhenFree([=] {
        const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(report.serviceId);
        // Without a record there is nothing to open in a separate window, so the report then goes
        // to the trade view even if its account is no longer listed.
        const auto order = COrderUtil::FindRecord(report);
        if (order && std::ranges::count(accounts, report.accountId, &AccInfo::accountId) == 0)
            // The trade views now show another ID, so the order opens in a window of its own.
            velTradeViewOpenDetail(&frame->GetFrameWindow(), *order);
        else
            entry->OpenTradeViewBySpec(BuildActReportViewSpec(report));
        return true;
    });
}

const CTradeWindows::Registration<CActReportWnd> registration{TradeWindowKind::MessageCentre};

}  // namespace

const MessageMap CActReportWnd::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_TRADE_MESSAGE, &CActReportWnd::OnTradeMessage},
                                               {WM_PENDING_REPORTS, &CActReportWnd::OnPendingReports},
                                           }};

CActReportWnd* CActReportWnd::Get()
{
    // The cast is unchecked, so no other class may be registered under this kind.
    return static_cast<CActReportWnd*>(CTradeWindows::Find(TradeWindowKind::MessageCentre));
}

// Registers only for trade data updates. As a listener for window messages, too, it would get each report twice.
CActReportWnd::CActReportWnd()
    : m_popups(ShowOrderDetail)
{
    // Has to come before AddListener: once registered, this object can receive a report, and Queue
    // posts to this window.
    CreateMessageWindow();
    GetMgrMsg().AddListener(static_cast<ITradeDataUpdateEvent*>(this));
}

CActReportWnd::~CActReportWnd()
{
    GetMgrMsg().RemoveListener(static_cast<ITradeDataUpdateEvent*>(this));
}

// Makes an order's failure look like a pushed report and shows it at once, without the queue,
// CheckActReportFilter or the sound.
void CActReportWnd::ShowTradeFailWarning(const COrder& order, bool isNewOrder)
{
    COrder report = order;
    // Replaces the whole member, so that no code or quantity of an earlier report is left in the
    // copy.
    report.report = {.flags = ReportFlag::Order | ReportFlag::Failed};
    report.stateText = FormatFailure(order, isNewOrder);
    report.updateTime = GetFrameMgr() ? GetFrameMgr()->GetServerTime() : CTime::GetCurrentTime();
    report.milliseconds = 0;
    // If no account matches, the text that came with the order stays.
    for (const AccInfo& account : DealMgr()->GetAccounts(order.serviceId)) {
        if (account.accountId == order.accountId)
            report.accountText = account.displayText;
    }
    Show({&report, 1});
}

void CActReportWnd::OnOptionsChanged()
{
    // Hides the centre but keeps its messages, which are there again when the user returns to it.
    if (m_centre && !ReportOptions::Get().usesCentre)
        m_centre->ShowWindow(SW_HIDE);
    for (int index = 0; IMainFrame* const frame = GetFrameMgr()->GetFrameAt(index); ++index) {
        if (CTradeDesk* const desk = CTradeDesk::Of(&frame->GetFrameWindow()))
            desk->UpdateButtons();
    }
}

// Creates the centre on first use. Code that only wants to hide or clear it tests m_centre
// instead, so as not to create it for that.
CWinActReportDlg& CActReportWnd::GetCentre()
{
    if (!m_centre)
        m_centre = std::make_unique<CWinActReportDlg>(ShowOrderDetail);
    return *m_centre;
}

// Works as a switch: a visible centre is hidden, while a hidden or minimised one is shown.
void CActReportWnd::Open(IMainFrame& frame)
{
    if (GetCentre().IsWindowVisible() && !GetCentre().IsIconic())
        GetCentre().ShowWindow(SW_HIDE);
    else
        GetCentre().Show(&frame.GetFrameWindow());
}

// After a logout removes everything about the former user's orders, so that the next user doesn't see them.
void CActReportWnd::OnTradeAccounts(cstr, TradeAccounts news)
{
    if (!m_light)
        m_light.emplace();
    m_light->SetLoggedIn(news != TradeAccounts::Gone);
    if (news != TradeAccounts::Gone)
        return;
    // WM_PENDING_REPORTS may already be posted. It then finds an empty queue and shows nothing.
    m_pending.clear();
    m_latestFills.clear();
    m_popups.CloseAll();
    if (m_centre) {
        m_centre->ShowWindow(SW_HIDE);
        m_centre->ClearAll();
    }
}

void CActReportWnd::OnTradeDataUpdate(int kind, const CMsgSymbol& symbol)
{
    if (kind == TradeMsgNotice::Pushed)
        Queue(ReadKeyedReport(symbol.instantData, OriginOf(symbol)));
}

void CActReportWnd::OnTradeMessage(WPARAM kind, const CMsgSymbol* symbol)
{
    // Only instant text has the fixed format. Other kinds take the same way as trade data updates,
    // where all but Pushed are ignored.
    if (symbol && kind == TradeMsgNotice::InstantText)
        Queue(ReadFixedReport(symbol->instantData, OriginOf(*symbol)));
    else if (symbol)
        OnTradeDataUpdate(static_cast<int>(kind), *symbol);
}

void CActReportWnd::OnPendingReports()
{
    const ReportOptions options = ReportOptions::Get();
    std::vector<COrder> wanted, cancels;
    std::set<std::pair<CString, int>> changedAccounts;
    std::optional<CString> fillText;
    bool isAnyTold = false;
    // Empties the queue before the loop, so a report that arrives during the work starts a new
    // batch with its own message.
    for (COrder& report : std::exchange(m_pending, {})) {
        const int flags = report.report.flags;
        // Collected before the filter, because CDealMgr must also hear of cancellations that the
        // user isn't shown.
        if (flags & ReportFlag::Cancel)
            cancels.push_back(report);
        // The set merges duplicates: five fills for the same service and account kind lead to a
        // single refresh.
        if ((flags & (ReportFlag::Order | ReportFlag::Fill)) && !(flags & ReportFlag::NoHoldingRefresh))
            changedAccounts.emplace(report.serviceId, COrderUtil::AccountKindOf(report.dealType));
        if (!CheckActReportFilter(report))
            continue;
        // Sound and light depend on the filter and their own options, not on IsWanted. With alerts
        // off, a fill can still flash and sound.
        isAnyTold = true;
        // A later fill replaces the text, so the light shows the last one of the batch.
        if (flags & ReportFlag::Fill)
            fillText = FormatFillText(report);
        // Moves the report away, so this must remain its last use in the loop.
        if (IsWanted(report, options))
            wanted.push_back(std::move(report));
    }

    CDealMgr::ActReportNotify(cancels);
    Show(wanted);
    if (fillText && options.light && m_light)
        m_light->Flash(*fillText);
    if (isAnyTold && options.sound)
        PlayReportSound();
    for (const auto& [tsid, accountKind] : changedAccounts)
        GetMgrNyT2().RequestAccountRefresh(tsid, accountKind);
}

// Collects reports, and shows all that arrive together at the same time.
void CActReportWnd::Queue(std::optional<COrder> report)
{
    if (!report)
        return;
    CompleteFromOrder(*report);
    // One message serves the whole batch. The test has to come before push_back, or the queue
    // would never be empty here.
    if (m_pending.empty())
        PostMessage(WM_PENDING_REPORTS);
    m_pending.push_back(std::move(*report));
}

// Adds what a report lacks from the order's record, which arrives before the report.
void CActReportWnd::CompleteFromOrder(COrder& report)
{
    const NyTP_ACCOUNT_INFO account{COrderUtil::AccountKindOf(report.dealType), report.accountId};
    const auto known = NyTPGet_QueryOrderMatch2(DealMgr()->GetTSObject(report.serviceId), account,
                                                {.product = NyDGetTradeID(report.prodId), .orderNo = report.orderNo});
    // An empty order number identifies no order, so a record found with it is not used.
    if (!known || report.orderNo.empty())
        return;
    report.orderKey = known->order.key;
    report.oid = known->order.oid;
    report.sourceCode = known->order.source;
    report.isPreOrder = known->order.isPreOrder;
    // Fills a gap only; the fields above are overwritten in any case.
    if (report.currencyCode.empty())
        report.currencyCode = known->order.currency;
    if (!(report.report.flags & ReportFlag::Fill) || report.report.quantityChange != 0)
        return;
    // The report of a fill doesn't tell how much of the order is left, so that is worked out here.
    if (IsLastFill(report, known->order))
        report.vol = report.matchVol;
    else if (report.report.isMarked)
        report.matchVol = 0;
}

// True when this fill completes the order. Counts only fills up to this report's second, because the record may already
// contain later ones.
bool CActReportWnd::IsLastFill(const COrder& report, const NyTP_QUERYORDER_RECORD& order)
{
    // Holds, for each order, the second of its latest report and the quantity told in that second.
    // Example: 10 ordered, 2 cancelled, 3 filled earlier. Two reports of 2 and 3 in one second
    // give told = 2, then 5; filled is 5, then 8, and 8 reaches 10 - 2, so the second is the last
    // fill.
    auto& [second, told] = m_latestFills[order.Key()];
    told = (second == report.updateTime ? told : 0) + report.matchVol;
    second = report.updateTime;

    int filled = told;
    // Leaves out the record's fills of this very second: `told` has those reported so far, and
    // others may still be waiting for their report.
    for (const NyTP_ORDER_DETAIL& detail : order.details) {
        if (detail.action == DetailAction::Fill && COrderUtil::ConvertTime(detail.date, detail.time) < second)
            filled += detail.quantity;
    }
    return order.details.back().action == DetailAction::Fill && filled >= order.qtyOrdered - order.qtyCancelled;
}

void CActReportWnd::Show(std::span<const COrder> reports)
{
    const ReportOptions options = ReportOptions::Get();
    for (std::size_t later = reports.size(); const COrder& report : reports) {
        // `later` is the number of reports after this one. Of 14 successes the first two see 13
        // and 12 and get no popup, which leaves the newest 12. Failures are exempt because they
        // share one popup.
        const bool wouldGiveWay = --later >= CActPopups::mostShown && !HasFailed(report);
        TradeLog().Info("CActReportWnd::Show {},{},{},{},{}", report.accountId, report.prodId, report.prodId2,
                        report.orderNo, report.report.flags);
        if (options.usesCentre) {
            // Closes popups that are still open from the time before the user chose the message centre.
            m_popups.CloseAll();
            GetCentre().AddMessage(report);
            GetCentre().Show();
        } else if (!wouldGiveWay) {
            m_popups.Show(report, options.popupsCloseThemselves);
        }
    }
}

void CActReportWnd::PlayReportSound()
{
    // The first sound has no earlier one to wait for. After one at tick 5000, a report at 6000 is
    // still silent and one at 6001 sounds.
    if (m_lastSoundTick && GetTickCount() - *m_lastSoundTick <= leastSoundGapMs)
        return;
    m_lastSoundTick = GetTickCount();
    PlaySound(IDW_REPORT);
}
