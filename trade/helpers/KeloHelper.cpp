#include "trade/helpers/KeloHelper.h"

#include "app/StockMgrUtil.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "services/accounts/TradeSvcAccount.h"
#include "ui/html/AnnounceDlg.h"

namespace {

constexpr int secsOfMinute = 60, secsOfHour = 3600, secsOfDay = 86400;
constexpr int oldestTickSecs = 30;
constexpr int contractsTable = 12;

CString ClockText(int secs)
{
    return fmt::format("{}:{}:{}", secs % secsOfDay / secsOfHour, secs / secsOfMinute % 60, secs % secsOfMinute);
}

}  // namespace

void IKeloLogHelper::Log(int type, cstr text) const
{
    m_log.Write(type == Detail  ? LogLevel::Detail
                : type == Info  ? LogLevel::Info
                : type == Error ? LogLevel::Error
                                : LogLevel::Timing,
                text);
}

CString CKeloHelperImp::FormatPrice(double price) const
{
    std::string text = fmt::format("{:.4f}", price);
    text.erase(text.find_last_not_of('0') + 1);
    return text.ends_with('.') ? text.substr(0, text.size() - 1) : text;
}

bool CKeloHelperImp::IsNumberText(cstr text) const
{
    return std::ranges::count(text, '-') < 2 && std::ranges::count(text, '.') < 2
           && text.find_first_of("0123456789") != CString::npos;
}

bool CKeloHelperImp::CheckTickTime(int tickSecs, CString& note) const
{
    const TickAge age = CheckTickTime(tickSecs, NyDGetServerTime());
    note = age.note;
    return age.isUsable;
}

void CKeloHelperImp::Log(int type, cstr text) const
{
    IKeloLogHelper("WTrade").Log(type, text);
}

CKeloHelperImp::TickAge CKeloHelperImp::CheckTickTime(int tickSecs, int serverHhmmss)
{
    if (serverHhmmss < 0)
        return {false, fmt::format("NyDGetServerTime GetLength != 6 - {}", serverHhmmss)};
    int now = serverHhmmss / 10000 * secsOfHour + serverHhmmss / 100 % 100 * secsOfMinute + serverHhmmss % 100;
    const bool isPastMidnight = tickSecs - now > secsOfHour;
    now += isPastMidnight ? secsOfDay : 0;
    const char* remark = isPastMidnight ? " Server time add 24 Hour -" : "";
    if (now < tickSecs)
        return {true, fmt::format("Future tick -{} ServerTime:{} < TickTime:{}", remark, ClockText(now),
                                  ClockText(tickSecs))};
    if (now - tickSecs >= oldestTickSecs)
        return {false,
                fmt::format("Drop tick -{} ServerTime:{} : TickTime:{}", remark, ClockText(now), ClockText(tickSecs))};
    return {true, {}};
}

double CKeloHelperImp::GetNextTickPrice(cstr symbol, bool up, double price) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    if (!key)
        return 0;
    const int from = key->PriceFromDouble(price);
    int next = up ? key->FindUpperPrice(from) : key->FindLowerPrice(from);
    if (const int lowest = key->GetField(Field::LimitDown); lowest > 0)
        next = std::max(next, lowest);
    if (const int highest = key->GetField(Field::LimitUp); highest > 0)
        next = std::min(next, highest);
    return key->PriceToDouble(next);
}

CString CKeloHelperImp::GetQuoteFieldString(cstr symbol, int field) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    return key ? key->GetFieldText(field) : CString(NO_VALUE_TEXT);
}

CString CKeloHelperImp::GetSpotID(cstr symbol) const
{
    return CStaticKey(symbol).GetSpotID();
}

CString CKeloHelperImp::GetDisplayID(cstr symbol) const
{
    const CStaticKey key(symbol);
    return !key.IsKnown() ? symbol : key.GetReadID().empty() ? key.GetID() : key.GetReadID();
}

double CKeloHelperImp::GetBarPrice(cstr symbol, char side, int dealType) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CTPSettingType* market = settings ? settings->GetTPSettingType(dealType) : nullptr;
    if (!key || !market || (market->barPrice != CTPSettingType::Last && side == NyT_BS::None))
        return 0;
    const bool takesBid = (market->barPrice == CTPSettingType::OwnSide) == (side == NyT_BS::Buy);
    const int price = key->GetField(market->barPrice == CTPSettingType::Last ? Field::Last
                                    : takesBid                               ? Field::Bid
                                                                             : Field::Ask);
    return price == NO_VALUE || price == MARKET_PRICE ? 0 : key->PriceToDouble(price);
}

double CKeloHelperImp::GetSymbolMultiplier(cstr symbol) const
{
    const CString product = CStaticKey(symbol).GetTextField(Field::ProductCode).value_or("");
    const TextRow* row = product.empty() ? nullptr : CStockKey::GetInfoStringArray(contractsTable, product);
    return row && row->size() > 2 ? ParseNumber<double>((*row)[2]).value_or(1) : 1;
}

int CKeloHelperImp::GetMaxVol(int dealType, int tradeType, cstr symbol) const
{
    return COrder{.dealType = dealType, .tradeType = tradeType, .prodId = symbol}.GetMaxVol();
}

CString CKeloHelperImp::GetSymbolListIDs(cstr list) const
{
    return GetStockMgr()->GetSymbolListMgr().GetSymbolListIDs(list.empty() ? FIRST_SYSTEM_LIST_ID : list);
}

CString CKeloHelperImp::GetTradeMainUID() const
{
    const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindActiveService();
    return users ? users->GetMainUID() : CString();
}

int CKeloHelperImp::ShowMessage(HWND parent, cstr text, UINT style) const
{
    return ShowMessageBox(CWnd::FromHandle(parent), text, style);
}

bool CKeloHelperImp::ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const
{
    CAnnounceDlg dialog(CWnd::FromHandle(parent), width, height);
    url.empty() ? dialog.SetHtmlText(html) : dialog.SetHtmlUrl(url);
    dialog.SetBringToTop(true);
    return dialog.DoModal() == IDOK;
}

CKeloHelperImp& GetKeloHelper()
{
    static CKeloHelperImp helper;
    return helper;
}
