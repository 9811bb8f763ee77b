#include "trade/strategy/views/ViewStrategyTrack.h"

#include "modules/common/Messages.h"
#include "modules/trade/Requests.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/bars/FrameLayout.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/strategy/views/StrategyRecordEditSetting.h"
#include "trade/strategy/views/ViewStrategyDeal.h"
#include "ui/trade/OrderWindows.h"

#include <set>

namespace {

constexpr UINT IDD_TRACK = 424;
constexpr UINT ID_DETAIL_TITLE = 1151, ID_TOTALS_TITLE = 1152, ID_TOTAL_PROFIT = 1153;
constexpr UINT IDS_NOTHING_YET = 20045, IDS_LOADING = 40000;  // 尚無資料, 資料讀取中..
constexpr UINT IDS_PURGED = 25706;  // 下列策略含有已到期或無法交易的商品，已從追蹤中移除：\n\n%s
constexpr UINT IDS_EXPIRED = 25707;           // (已到期)
constexpr UINT IDS_SEVERAL_ACCOUNTS = 25717;  // 勾選的策略屬於不同帳號，請分次加入：\n\n%s
constexpr UINT IDS_NOT_HELD = 25719;  // 無法確認帳上持有下列部位，反向委託會成為新的部位。是否仍要加入？
constexpr UINT IDS_CONFIRM_DELETE = 63678;  // 此筆操作將會被刪除！請確定是否要繼續？
constexpr UINT IDS_DELETE_EMPTY = 63679;    // 所有部位的數量皆為零，是否要刪除此筆紀錄？
constexpr UINT IDS_TOTAL_PROFIT = 63681;    // 總損益

constexpr int totalsWidth = 470;

const MadeByName<CViewStrategyTrack> byName{"CViewStrategyTrack"};

bool IsTradable(const CStrategyHistoryRec& record)
{
    return std::ranges::all_of(record.units, IsStrategyTradable, &CStrategyUnit::prodId);
}

CString DescribeLegs(const CStrategyHistoryRec& record)
{
    std::vector<CString> legs;
    for (const CStrategyUnit& unit : record.units)
        legs.push_back(fmt::format("{} {:+}{}", COrderUtil::FormatSymbolString(unit.prodId, {}), unit.vol,
                                   IsStrategyTradable(unit.prodId) ? CString() : LoadString(IDS_EXPIRED)));
    return Join(legs, ", ");
}

}  // namespace

const MessageMap CViewStrategyTrack::s_messages{
    &CViewStrategyTitleReport::s_messages,
    {
        {WM_DESTROY, &CViewStrategyTrack::OnDestroy},
        {WM_STRATEGIES_CHANGED, &CViewStrategyTrack::OnStrategiesChanged},
        {WM_TRADE_NOTICE, &CViewStrategyTrack::OnTradeNotice},
        {Command{ID_UPDATE}, &CViewStrategyTrack::OnUpdate},
        {Command{ID_SEND_SAME, ID_SEND_REVERSED}, &CViewStrategyTrack::OnSendTicked},
        {Command{ID_DELETE_TICKED}, &CViewStrategyTrack::OnDeleteTicked},
        {Command{ID_TICK_ALL}, &CViewStrategyTrack::OnTickAll},
        {WM_IDLEUPDATECMDUI, &CViewStrategyTrack::UpdateButtons},
        {Notification{VELT_NM_CHOICE, ID_REPORT}, &CViewStrategyTrack::OnLegsChanged},
        {Notification{VELT_NM_BUTTON, ID_REPORT}, &CViewStrategyTrack::OnRowButton},
    }};

CViewStrategyTrack::CViewStrategyTrack()
    : CViewStrategyTitleReport(IDD_TRACK, ID_UPDATE)
{
}

std::optional<double> CViewStrategyTrack::GetTotalProfit()
{
    std::optional<double> total;
    for (const CTrackDetailRec* row : GetRows<CTrackDetailRec>()) {
        if (!row->GetProfit())
            return std::nullopt;
        total = total.value_or(0) + *row->GetProfit();
    }
    return total;
}

BOOL CViewStrategyTrack::OnInitDialog()
{
    CViewStrategyTitleReport::OnInitDialog();
    CCustomReportHeader::InitHeader(GetReport(), CTrackDetailRec::GetColumns());
    m_totals.Create(WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, {}, this, ID_TOTALS);
    CCustomReportHeader::InitHeader(m_totals, CTrackTotalRec::GetColumns());
    GetReport().KeepColumns();
    m_store->GetListeners().Add(m_hWnd);
    return TRUE;
}

void CViewStrategyTrack::DoActive(const DocViewSpecs&)
{
    ReloadRecords();
    OnQuery();
    PostCall(m_hWnd, [this] { PurgeUntradableRecords(); });
}

void CViewStrategyTrack::OnAccountChanged()
{
    const std::vector<AccInfo> accounts = GetDeal().GetAccounts();
    std::erase_if(m_held,
                  [&](const auto& held) { return std::ranges::count(accounts, held.first, &AccInfo::accountId) == 0; });
    ShowTotals();
    if (IsWindowVisible())
        OnQuery();
}

void CViewStrategyTrack::OnQuerying(bool isUnderWay)
{
    m_totals.GetPaintManager()->m_strNoItems = LoadString(isUnderWay ? IDS_LOADING : IDS_NOTHING_YET);
    m_totals.RedrawControl();
}

std::vector<AccInfo> CViewStrategyTrack::GetQueriedAccounts() const
{
    std::vector<AccInfo> accounts = CViewStrategyTitleReport::GetQueriedAccounts();
    const CString chosen = accounts.empty() ? CString() : accounts[0].accountId;
    for (const AccInfo& account : GetDeal().GetAccounts()) {
        const auto isTracked = [&](const CStrategyHistoryRec& strategy) {
            return std::ranges::count(strategy.units, account.accountId, &CStrategyUnit::accountId) > 0;
        };
        if (account.accountId != chosen && std::ranges::any_of(m_store->GetRecords(), isTracked))
            accounts.push_back(account);
    }
    return accounts;
}

void CViewStrategyTrack::OnPositionQueryResult(cstr accountId, const std::vector<COrder>& positions)
{
    m_held[accountId] = positions;
    ShowTotals();
}

std::vector<COrder> CViewStrategyTrack::GetTickedLegs()
{
    std::vector<COrder> legs;
    for (const CTrackDetailRec* row : GetRows<CTrackDetailRec>(true))
        std::ranges::copy_if(row->GetLegs(), std::back_inserter(legs), [](const COrder& leg) { return leg.vol > 0; });
    // The legs are merged, because thousands of strategies may consist of a few dozen contracts.
    return MergeLegs(legs);
}

void CViewStrategyTrack::OnQuote(cstr symbol)
{
    bool isConcerned = symbol == INDEX_OPTIONS_ID && !GetAnalysed().result;
    for (CTrackDetailRec* row : GetRows<CTrackDetailRec>())
        isConcerned |= row->RefreshQuote(symbol);
    if (isConcerned) {
        if (GetAnalysed().result)
            // The analysis uses the prices at which the legs were opened, so new quotes only change the rows.
            GetReport().RedrawControl();
        else
            OnPricesChanged(false);
        ShowTotalProfit();
    }
    for (const auto& row : *m_totals.GetRecords()) {
        if (static_cast<CTrackTotalRec&>(*row).RefreshQuote(symbol))
            m_totals.RedrawControl();
    }
}

void CViewStrategyTrack::LayOutRows(CRect room)
{
    CRect totals = TakeStrip(room, Side::Right, std::min(totalsWidth, room.Width() * 2 / 5));
    PlaceBand(totals, {ID_TOTALS_TITLE, ID_UPDATE, ID_ACCOUNTS});
    m_totals.MoveWindow(totals);
    TakeStrip(room, Side::Right, Measure::cellPadding);
    PlaceBand(room, {ID_DETAIL_TITLE, ID_TICK_ALL, ID_DELETE_TICKED, ID_SEND_SAME, ID_SEND_REVERSED});
    GetDlgItem(ID_TOTAL_PROFIT)->MoveWindow(TakeStrip(room, Side::Bottom, Measure::tableHead));
    GetReport().MoveWindow(room);
}

void CViewStrategyTrack::OnDestroy()
{
    m_store->GetListeners().Remove(m_hWnd);
    CViewStrategyTitleReport::OnDestroy();
}

// Reloads once after several changes, because each order of a combination is a change of its own.
void CViewStrategyTrack::OnStrategiesChanged()
{
    if (!std::exchange(m_willReload, true))
        PostCall(m_hWnd, [this] {
            m_willReload = false;
            ReloadRecords();
        });
}

// Reloads the strategies. Rows keep their ticks; new rows are ticked.
void CViewStrategyTrack::ReloadRecords()
{
    std::set<CString> unticked;
    for (const CTrackDetailRec* row : GetRows<CTrackDetailRec>()) {
        if (!row->GetItem(TICK_COLUMN)->IsChecked())
            unticked.insert(row->GetStrategy().key);
    }
    GetReport().GetRecords()->RemoveAll();
    for (const CStrategyHistoryRec& record : m_store->GetRecords()) {
        if (IsTradable(record))
            GetReport().AddRecord(std::make_unique<CTrackDetailRec>(record, !unticked.contains(record.key)));
    }
    OnLegsChanged();
    ShowTotals();
}

LRESULT CViewStrategyTrack::OnTradeNotice(WPARAM kind, LPARAM notice)
{
    const auto isConcerned = [&](const AccInfo& account) {
        return IsTradeNotifyForAccount(static_cast<int>(kind), FromParam<const TradeNotice>(notice), ReportFlag::Fill,
                                       GetDeal().GetTSID(), account.accountId, account.kind)
               != NoticeAction::Nothing;
    };
    if (IsWindowVisible() && std::ranges::any_of(GetQueriedAccounts(), isConcerned))
        OnQuery();
    return 0;
}

void CViewStrategyTrack::OnSendTicked(UINT command)
{
    if (RequireTicks())
        SendToDealView(GetRows<CTrackDetailRec>(true), command == ID_SEND_REVERSED);
}

void CViewStrategyTrack::UpdateButtons()
{
    for (const int id : {ID_SEND_SAME, ID_SEND_REVERSED, ID_DELETE_TICKED})
        EnableDlgItem(id, !GetRows<CTrackDetailRec>(true).empty());
}

void CViewStrategyTrack::OnDeleteTicked()
{
    if (RequireTicks())
        Delete(GetTickedStrategies());
}

void CViewStrategyTrack::OnRowButton(ReportButtonNotice* button)
{
    auto* row = static_cast<CTrackDetailRec*>(button->pRow->GetRecord());
    const CStrategyHistoryRec strategy = row->GetStrategy();
    switch (button->command) {
    case CTrackDetailRec::ID_EDIT: return Edit(strategy);
    case CTrackDetailRec::ID_DELETE: return Delete({strategy});
    default: return SendToDealView({row}, button->command == CTrackDetailRec::ID_REVERSE);
    }
}

CViewStrategyTrack::Strategies CViewStrategyTrack::GetTickedStrategies()
{
    Strategies strategies;
    for (const CTrackDetailRec* row : GetRows<CTrackDetailRec>(true))
        strategies.push_back(row->GetStrategy());
    return strategies;
}

// Deletes strategies with expired contracts. Does nothing before the lists of contracts have arrived, when all would
// seem to have expired.
void CViewStrategyTrack::PurgeUntradableRecords()
{
    if (TradeHub()->arrOption().empty() || TradeHub()->arrFutures().empty())
        return;
    std::vector<CString> purged;
    for (const CStrategyHistoryRec& record : Strategies(m_store->GetRecords())) {
        if (!IsTradable(record)) {
            purged.push_back(DescribeLegs(record));
            m_store->RemoveByKey(record.key);
        }
    }
    if (purged.empty())
        return;
    m_store->Save();
    ShowMessageBox(this, Format(LoadString(IDS_PURGED), Join(purged, "\n")));
}

void CViewStrategyTrack::ShowTotalProfit()
{
    const std::optional<double> total = GetTotalProfit();
    SetDlgItemText(ID_TOTAL_PROFIT,
                   LoadString(IDS_TOTAL_PROFIT) + "  " + (total ? ConvertNumber(FormatFigure(*total, 0)) : "--") + " ");
}

void CViewStrategyTrack::ShowTotals()
{
    const std::optional<AccInfo> account = GetDeal().GetAccount();
    const auto isElsewhere = [&](const CStrategyUnit& unit) {
        return account && !unit.accountId.empty() && unit.accountId != account->accountId;
    };
    std::vector<CStrategyHistoryRec> records = m_store->GetRecords();
    for (CStrategyHistoryRec& record : records)
        std::erase_if(record.units, isElsewhere);
    const auto held = m_held.find(account ? account->accountId : CString());
    const auto totals = SumPositions(records, held != m_held.end() ? held->second : std::vector<COrder>());
    m_totals.GetRecords()->RemoveAll();
    for (const PositionTotal& total : totals) {
        if (IsStrategyTradable(total.prodId))
            m_totals.AddRecord(std::make_unique<CTrackTotalRec>(total, held != m_held.end()));
    }
    m_totals.Populate();

    std::map<CString, CUnclaimedPositions> unclaimed;
    for (const AccInfo& each : GetDeal().GetAccounts()) {
        if (const auto positions = m_held.find(each.accountId); positions != m_held.end())
            unclaimed.try_emplace(each.accountId, positions->second,
                                  NyTPGet_QueryAll(DealMgr()->GetTSObject(GetDeal().GetTSID()), each));
    }
    const auto positionsOf = [&](const CStrategyUnit& unit) {
        const auto found = unclaimed.find(unit.accountId.empty() && account ? account->accountId : unit.accountId);
        return found != unclaimed.end() ? &found->second : nullptr;
    };
    bool isChanged = false;
    // Newer strategies claim positions first: if an older strategy was closed, the contracts held now belong to the
    // newer one.
    for (CTrackDetailRec* row : GetRows<CTrackDetailRec>() | std::views::reverse)
        isChanged |= row->ClaimPositions(positionsOf);
    ShowTotalProfit();
    if (isChanged)
        OnLegsChanged();
    else
        GetReport().RedrawControl();
}

void CViewStrategyTrack::SendToDealView(const std::vector<CTrackDetailRec*>& strategies, bool reverses)
{
    std::vector<StrategyLeg> legs, held;
    std::vector<CString> doubtful, owners;
    std::set<CString> accounts;
    for (const CTrackDetailRec* strategy : strategies) {
        const CString key = NewKey();
        for (int leg = 0; const CStrategyUnit& unit : strategy->GetStrategy().units) {
            const int known = strategy->CountHeld(leg++);
            const int volume = std::abs(unit.vol), closable = IsQuerying() ? 0 : known;
            const char side = (unit.vol < 0) != reverses ? NyT_BS::Sell : NyT_BS::Buy;
            const CSymbolInfoFutOpt* contract = FindStrategyContract(unit.prodId);
            if (volume == 0)
                continue;
            if (!contract) {
                // Without one of its legs, the strategy would be a different one.
                ShowMessageBox(this, COrderUtil::OrderCheckErrorString(
                                         ORDER_ENDED, COrderUtil::FormatSymbolString(unit.prodId, {})));
                return;
            }
            legs.push_back({MakeLegOrder(*contract, side, volume), key});
            owners.push_back(unit.accountId + "  " + CTradeFormatUtil::Describe(legs.back().order));
            if (closable > 0)
                held.push_back({MakeLegOrder(*contract, side, closable), key});
            if (closable < volume)
                doubtful.push_back(CTradeFormatUtil::Describe(MakeLegOrder(*contract, side, volume - closable)));
            if (!unit.accountId.empty())
                accounts.insert(unit.accountId);
        }
    }
    const CString accountId = accounts.empty() ? CString() : *accounts.begin();
    if (accounts.size() > 1) {
        ShowMessageBox(this, Format(LoadString(IDS_SEVERAL_ACCOUNTS), Join(owners, "\n")));
        return;
    }
    const HWND self = m_hWnd;
    if (reverses && !doubtful.empty() && !AskAbout(this, LoadString(IDS_NOT_HELD), doubtful))
        legs = std::move(held);
    if (IsWindow(self) && !legs.empty())
        CViewStrategyDeal::HandOver(*this, std::move(legs), accountId);
}

void CViewStrategyTrack::Delete(const Strategies& strategies)
{
    // A copy, because the view may be closed while the question is open.
    const std::shared_ptr<CStrategyMgr> store = m_store;
    std::vector<CString> legs;
    std::ranges::transform(strategies, std::back_inserter(legs), DescribeLegs);
    if (!AskAbout(this, LoadString(IDS_CONFIRM_DELETE), legs))
        return;
    for (const CStrategyHistoryRec& strategy : strategies)
        store->RemoveByKey(strategy.key);
    store->Save();
}

// Edits a strategy. Only values that the user has changed are written back, because legs may have been added, removed
// or filled while the dialog was open.
void CViewStrategyTrack::Edit(const CStrategyHistoryRec& strategy)
{
    const HWND self = m_hWnd;
    const std::shared_ptr<CStrategyMgr> store = m_store;
    const auto edited = EditStrategyRecord(strategy, *this);
    CStrategyHistoryRec* stored = store->FindByKey(strategy.key);
    if (!edited || !stored)
        return;
    for (std::size_t index = 0; index < edited->units.size(); ++index) {
        const CStrategyUnit &before = strategy.units[index], &after = edited->units[index];
        const auto leg = std::ranges::find_if(stored->units, [&](const CStrategyUnit& unit) {
            return unit.cid == before.cid && unit.prodId == before.prodId;
        });
        if (leg != stored->units.end() && after.price != before.price)
            leg->price = after.price;
        if (leg != stored->units.end() && after.vol != before.vol)
            leg->vol = after.vol;
    }
    stored->profit = edited->profit;
    stored->loss = edited->loss;
    const bool isEmpty = std::ranges::all_of(stored->units, [](const CStrategyUnit& unit) { return unit.vol == 0; });
    if (isEmpty && AskAbout(FromHandle(self), LoadString(IDS_DELETE_EMPTY), {DescribeLegs(*stored)}))
        store->RemoveByKey(strategy.key);
    store->Save();
}
