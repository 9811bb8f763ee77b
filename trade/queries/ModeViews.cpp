/*
 * Fills the query tables for stock holdings, derivative positions, broker contacts and summed-up
 * fills. Each view creates its request in MakeRequest and turns the answer into rows in
 * AddRecords, which returns false if the answer cannot be read. The account's kind and the type
 * chosen in the menu decide which columns are shown and which records are kept, so both must be
 * settled before the table is set up. Closing orders are left to the functions for holdings and
 * positions.
 */
#include "trade/queries/ModeViews.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/Requests.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/queries/MatchSums.h"
#include "trade/queries/Positions.h"

namespace {

constexpr UINT IDD_STOCK_HOLDINGS = 391, IDD_OVERSEAS_HOLDINGS = 392, IDD_POSITIONS = 393, IDD_MATCH_SUMS = 515;
// Both views use one dialog template, so a change to it affects the contacts as well as the
// overseas holdings.
constexpr UINT IDD_CONTACT = IDD_OVERSEAS_HOLDINGS;
constexpr UINT IDS_ODD_SHARES = 37146;            // 零股
constexpr UINT IDS_REGULAR = 37148;               // 普通
constexpr UINT IDS_EMERGING = 37199;              // 興櫃
constexpr UINT IDS_OPTION_COMBINED = 37292;       // 選擇權複式
constexpr UINT IDS_ALL_TRADES = 37293;            // 全部交易
constexpr UINT IDS_FUTURES_SPREAD = 37370;        // 期貨複式
constexpr UINT IDS_NOTHING_OF_YESTERDAY = 45697;  // 已沒有可沖銷的數量 ... 昨餘只含昨日庫存 ...
constexpr UINT IDS_CHOOSE = 46731;                // 選取
constexpr UINT IDS_CHOOSE_HIDDEN = 46732;         // 選取（另有%s）
constexpr UINT IDS_BRANCH = 51630;                // 分公司, then 帳號, 電話, 電子郵件
constexpr UINT IDS_FUTURES = 59595;               // 期貨單式
constexpr UINT IDS_OPTIONS = 59596;               // 選擇權單式

}  // namespace

// The first kind decides which account the view starts with. It may be one of the three that
// follow, and is then in the list twice.
CModeViewStockHolding::CModeViewStockHolding(int firstAccountKind)
    : CModeViewStockHolding(IDD_STOCK_HOLDINGS, {firstAccountKind, AccountKind::Securities, AccountKind::SubBrokerage,
                                                 AccountKind::Emerging})
{
}

// The list must not be empty. It is copied to the base class, not moved, because `front()` is read
// afterwards.
CModeViewStockHolding::CModeViewStockHolding(UINT templateId, std::vector<int> accountKinds)
    : CGridQueryDlg(templateId, accountKinds)
    , m_firstAccountKind(accountKinds.front())
{
}

TSRequestPtr CModeViewStockHolding::MakeRequest(ITSObject* service)
{
    return IsAbroad() ? NyTPRequest_HKQueryHolding(service) : NyTPRequest_QueryHolding(service);
}

bool CModeViewStockHolding::AddRecords(const ITSResult& result)
{
    const auto records = IsAbroad() ? NyTPResult_HKQueryHolding(result) : NyTPResult_QueryHolding(result);
    if (!records)
        return false;
    // Only the regular list names what it leaves out. For other layouts this map stays empty and
    // the inner loop does nothing.
    std::map<HoldingLayout, UINT> others;
    if (GetLayout() == HoldingLayout::Regular)
        others = {{HoldingLayout::OddShares, IDS_ODD_SHARES}, {HoldingLayout::Emerging, IDS_EMERGING}};
    std::set<CString> hidden;
    for (const NyTP_HOLDING& record : *records) {
        COrder holding = NewOrder();
        // A record that cannot be imported or that IsListed turns down is skipped; the query as a
        // whole still succeeds.
        if (!(IsAbroad() ? holding.ImportHKHoldingRec(record) : holding.ImportStockHoldingRec(record))
            || !IsListed(holding))
            continue;
        AddAccountTo(holding);
        // This has to happen before a row is made, because the row reads the exchange and currency
        // from `holding`.
        if (IsAbroad()) {
            GetActReportConfig(holding.serviceId)->ResolveExchange(holding, true);
            GetActReportConfig(holding.serviceId)->ResolveCurrencyName(holding);
        }
        // Makes a row only to see whether the other layout would show one, then drops it. The test
        // thus cannot differ from what the user finds after switching. The set keeps each name
        // once, however many holdings are hidden.
        for (const auto& [layout, name] : others) {
            if (MakeHoldingRow(layout, holding, *GetSelectedAccount()))
                hidden.insert(LoadString(name));
        }
        if (auto row = MakeHoldingRow(GetLayout(), holding, *GetSelectedAccount())) {
            Watch(holding.prodId);
            GetReport().AddRecord(std::move(row));
        }
    }
    NameChoice(hidden);
    return true;
}

void CModeViewStockHolding::PrepareCloseOrder(int item, COrder& order) const
{
    PrepareHoldingClose(GetLayout(), item, *GetSelectedAccount(), order);
}

UINT CModeViewStockHolding::GetNothingToCloseText() const
{
    return IDS_NOTHING_OF_YESTERDAY;
}

void CModeViewStockHolding::InstallColumns()
{
    const HoldingColumns columns = GetHoldingColumns(GetLayout());
    SetColumns(columns.fields, columns.summaryItems);
}

void CModeViewStockHolding::OnAccountChanged()
{
    // The type numbers are the values of HoldingLayout, which GetLayout casts back.
    constexpr Choice layouts[] = {{static_cast<int>(HoldingLayout::Regular), IDS_REGULAR},
                                  {static_cast<int>(HoldingLayout::OddShares), IDS_ODD_SHARES},
                                  {static_cast<int>(HoldingLayout::Emerging), IDS_EMERGING}};
    // Choosing comes first, since InstallColumns depends on the chosen type. The empty NameChoice
    // removes names left from the previous account. Overseas holdings have a single layout, so the
    // buttons for type and style are hidden.
    SetChoices(layouts);
    NameChoice({});
    ShowDlgItem(IDC_SELECT, !IsAbroad());
    ShowDlgItem(IDC_STYLE, !IsAbroad());
    InstallColumns();
}

// Before an account is selected, the first kind stands in for it, so that the layout is already
// defined.
bool CModeViewStockHolding::IsAbroad() const
{
    return (GetSelectedAccount() ? GetSelectedAccount()->kind : m_firstAccountKind) == AccountKind::SubBrokerage;
}

HoldingLayout CModeViewStockHolding::GetLayout() const
{
    return IsAbroad() ? HoldingLayout::HongKong : static_cast<HoldingLayout>(GetType());
}

// Names the hidden kinds of shares on the select button. Otherwise an empty list would look as if the account held
// nothing.
void CModeViewStockHolding::NameChoice(const std::set<CString>& hidden)
{
    // If odd shares and emerging stocks are hidden, both names, joined by "、", replace the %s in
    // the text. The button's text then has another length, so the controls are arranged again.
    SetDlgItemText(IDC_SELECT, hidden.empty()
                                   ? LoadString(IDS_CHOOSE)
                                   : Format(LoadString(IDS_CHOOSE_HIDDEN), Join({hidden.begin(), hidden.end()}, "、")));
    ArrangeControls();
}

CModeViewHKStockHolding::CModeViewHKStockHolding()
    : CModeViewStockHolding(IDD_OVERSEAS_HOLDINGS, {AccountKind::SubBrokerage})
{
    m_showsAllColumns = true;
}

// Leaves out records that have neither a custody balance from yesterday, nor a custody purchase,
// nor shares left to sell. GetAvailableShares also counts odd shares, which the first two tests do
// not see.
bool CModeViewHKStockHolding::IsListed(const COrder& holding) const
{
    const HoldingSlots& held = holding.holdings[HoldingGroup::Custody];
    return held.yesterday > 0 || held.bought > 0 || GetAvailableShares(holding) > 0;
}

// The link to the base class's map keeps its handlers working for the timer, the menu and clicks
// in the table.
const MessageMap CModeViewFutOptTFXQueryOI::s_messages{&CGridQueryDlg::s_messages,
                                                       {{WM_QUOTE_EVENT, &CModeViewFutOptTFXQueryOI::OnQuoteNotify}}};

CModeViewFutOptTFXQueryOI::CModeViewFutOptTFXQueryOI()
    : CGridQueryDlg(IDD_POSITIONS, {AccountKind::Futures})
{
    m_showsAllColumns = true;
}

TSRequestPtr CModeViewFutOptTFXQueryOI::MakeRequest(ITSObject* service)
{
    return NyTPRequest_TFXQueryOI(service);
}

bool CModeViewFutOptTFXQueryOI::AddRecords(const ITSResult& result)
{
    const auto records = NyTPResult_TFXQueryOI(result);
    if (!records)
        return false;
    // The positions are collected first, because MergePositions needs the complete list; rows are
    // made from its result.
    std::vector<COrder> positions;
    for (const NyTP_TFX_QUERYOI_REC& record : *records) {
        COrder position = NewOrder();
        // AllDerivatives lets every trade type through; any other choice must match exactly.
        if (!position.ImportFutOptQueryOIData(record)
            || (GetType() != NyT_TT::AllDerivatives && GetType() != position.tradeType))
            continue;
        AddAccountTo(position);
        position.currencyCode = "TWD";  // all contracts of the home exchange are in NT$
        GetActReportConfig(position.serviceId)->ResolveCurrencyName(position);
        positions.push_back(std::move(position));
    }
    for (const COrder& position : MergePositions(positions)) {
        Watch(position.prodId);
        // A position with two legs depends on both prices, and OnQuoteNotify looks for either
        // symbol.
        if (position.HasTwoLegs())
            Watch(position.prodId2);
        GetReport().AddRecord(std::make_unique<CModeViewFutOptOIRec>(position));
    }
    return true;
}

void CModeViewFutOptTFXQueryOI::PrepareCloseOrder(int, COrder& order) const
{
    PreparePositionClose(order);
}

void CModeViewFutOptTFXQueryOI::InstallColumns()
{
    // The summary is limited to the first four columns.
    constexpr int withoutGain[] = {0, 1, 2, 3};
    SetColumns(GetPositionColumns(), withoutGain);
}

BOOL CModeViewFutOptTFXQueryOI::OnInitDialog()
{
    // These types do not depend on the account, so they are set once and not in OnAccountChanged.
    // They come before the base class's initialisation, so that a type is already chosen when it
    // runs.
    constexpr Choice types[] = {{NyT_TT::AllDerivatives, IDS_ALL_TRADES},
                                {NyT_TT::Futures, IDS_FUTURES},
                                {NyT_TT::FuturesSpread, IDS_FUTURES_SPREAD},
                                {NyT_TT::Options, IDS_OPTIONS},
                                {NyT_TT::OptionCombination, IDS_OPTION_COMBINED}};
    SetChoices(types);
    return CGridQueryDlg::OnInitDialog();
}

void CModeViewFutOptTFXQueryOI::OnQuoteNotify(WPARAM, const NyDNotify* notice)
{
    bool hasChanged = false;
    for (const auto& listed : *GetReport().GetRecords()) {
        // The cast relies on AddRecords putting no other type of row into this table.
        auto& row = static_cast<CModeViewFutOptOIRec&>(*listed);
        const COrder& position = row.GetOrder();
        // A notice without a symbol updates all rows. UpdateProfitLoss must stand to the left of
        // `||`: the other way round, the first changed row would stop the later ones from being
        // updated.
        if (notice->symbol.empty() || EqualsNoCase(notice->symbol, position.prodId)
            || EqualsNoCase(notice->symbol, position.prodId2))
            hasChanged = row.UpdateProfitLoss() || hasChanged;
    }
    // Fitting and repainting wait until the loop is done, so one notice causes at most one
    // repaint.
    if (hasChanged)
        FitColumns();
}

CModeViewContact::CModeViewContact()
    : CGridQueryDlg(IDD_CONTACT, {AccountKind::Securities, AccountKind::Futures, AccountKind::SubBrokerage})
{
}

TSRequestPtr CModeViewContact::MakeRequest(ITSObject* service)
{
    return NyTPRequest_QueryContact(service);
}

bool CModeViewContact::AddRecords(const ITSResult& result)
{
    const std::optional<CString> xml = NyTPResult_MIXQueryData(result);
    // The answer is XML text. If it is absent or cannot be parsed the query fails, but a document
    // without records gives an empty table.
    CXmlDoc document;
    if (!xml || !document.LoadString(*xml))
        return false;
    for (const pugi::xpath_node contact : document.GetRoot().select_nodes("//Record")) {
        auto row = std::make_unique<CXTPReportRecord>();
        // pugixml returns empty text for an attribute that does not exist, so a row has four cells
        // in any case, in line with the columns.
        for (const char* field : {"F0", "F1", "F2", "F3"})
            row->AddItem<CXTPReportRecordItemText>(contact.node().attribute(field).value());
        GetReport().AddRecord(std::move(row));
    }
    return true;
}

void CModeViewContact::InstallColumns()
{
    std::vector<PelmFieldReport> columns;
    // The captions are numbered consecutively from IDS_BRANCH, in the same sequence as F0 to F3.
    for (int item = 0; item < 4; ++item)
        columns.push_back({.item = item, .captionId = IDS_BRANCH + item});
    SetColumns(columns);
}

CModeViewStockMatchSum::CModeViewStockMatchSum()
    : CGridQueryDlg(IDD_MATCH_SUMS, {AccountKind::Securities, AccountKind::Emerging})
{
}

TSRequestPtr CModeViewStockMatchSum::MakeRequest(ITSObject* service)
{
    return NyTPRequest_QueryMatch(service);
}

bool CModeViewStockMatchSum::AddRecords(const ITSResult& result)
{
    const auto records = NyTPResult_QueryMatch(result);
    if (!records)
        return false;
    std::vector<COrder> fills;
    for (const NyTP_QUERYMATCH_RECORD& record : *records) {
        COrder fill = NewOrder();
        // Compares only whether both are emerging or both are not. The regular choice therefore
        // includes fills of all other trade types, not just whole lots.
        if (fill.ImportMatchResData(record) && (fill.tradeType == NyT_TT::Emerging) == (GetType() == NyT_TT::Emerging))
            fills.push_back(std::move(fill));
    }
    for (const MatchSum& sum : SumFills(fills))
        GetReport().AddRecord(std::make_unique<CModeViewStockMatchSumRec>(sum));
    return true;
}

void CModeViewStockMatchSum::InstallColumns()
{
    SetColumns(GetMatchSumColumns());
}

void CModeViewStockMatchSum::OnAccountChanged()
{
    // Here the type numbers are trade types, not layouts as in the holdings view; AddRecords
    // compares them with those of the fills.
    constexpr Choice markets[] = {{NyT_TT::WholeLots, IDS_REGULAR}, {NyT_TT::Emerging, IDS_EMERGING}};
    SetChoices(markets);
    InstallColumns();
}
