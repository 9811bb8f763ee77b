/*
 * Implements the interface through which add-ins reach quotes, symbol names, trade settings and
 * dialogs. Most calls look up a stock key for the symbol, read or convert a value, and return a
 * neutral result such as 0, NO_VALUE or an empty text when the symbol is unknown. Prices are whole
 * numbers inside a key and doubles outside it, so the key converts in both directions. GetTickAge
 * stands apart as a plain calculation on two times, and GetKeloHelper gives out the one shared
 * object.
 */
#include "trade/helpers/KeloHelper.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/symbols/QuoteValues.h"
#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/log/Log.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "services/accounts/TradeSvcAccount.h"
#include "trade/frame/BrokerMessages.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_QUICK_TRADE = 6264;        // 閃電下單
constexpr UINT IDS_QUICK_TRADE_HELP = 59694;  // 閃電下單說明

constexpr int secsOfMinute = 60, secsOfHour = 3600, secsOfDay = 86400;
// A tick of exactly this age is already dropped.
constexpr int oldestTickSecs = 30;
constexpr int contractsTable = 12;

// Accepts times past the end of the day, which GetTickAge produces: 86410 gives "0:0:10". The
// parts are not padded with zeros.
CString ClockText(int secs)
{
    return fmt::format("{}:{}:{}", secs % secsOfDay / secsOfHour, secs / secsOfMinute % 60, secs % secsOfMinute);
}

// Checks the value against the symbol's kind first, so that a marker or an impossible price shows
// as the "no value" text and not as a number.
CString PriceText(const CStockAttr& symbol, int price)
{
    const bool isValid = IsValidValueForKind(price, symbol.GetSymbolType(), symbol.GetSubType());
    return isValid ? symbol.GetPriceString(price) : CString(NO_VALUE_TEXT);
}

class CKeloLogHelperImp final : public IKeloLogHelper {
public:
    constexpr explicit CKeloLogHelperImp(const char* channel)
        : m_log(channel)
    {
    }

    void Log(int type, cstr text) const override
    {
        // A type other than the three named ones is logged as timing.
        m_log.Write(type == Detail  ? LogLevel::Detail
                    : type == Info  ? LogLevel::Info
                    : type == Error ? LogLevel::Error
                                    : LogLevel::Timing,
                    text);
    }

private:
    CVELLog m_log;
};

class CKeloHelperImp final : public IKeloHelper {
public:
    IKeloSymbleHelper& GetSymbleHelper() override { return GetKeloSymbleHelper(); }
    IKeloStockPool& GetStockPool() override { return GetKeloStockPool(); }
    const IKeloLogHelper& GetWTLogHelper() const override { return m_tradeLog; }
    const IKeloLogHelper& GetMITLogHelper() const override { return m_touchOrderLog; }

    double GetPriceNow(cstr symbol) const override { return CStockMgr2::GetPriceNow(symbol); }
    double GetBarPrice(cstr symbol, char side, int dealType) const override;
    double GetNextTickPrice(cstr symbol, bool up, double price, cstr secondProduct) const override;
    double GetSymbolMultiplier(cstr symbol) const override;
    int GetDecimalBase(cstr symbol) const override;
    bool CheckTickTime(int tickSecs, CString& note) const override;

    CString GetQuoteFieldString(cstr symbol, int field) const override;
    CString FormatSourceValue(cstr symbol, int field) const override;
    CString FormatComputedValue(cstr symbol, int price) const override { return PriceText(CStaticKey(symbol), price); }
    CString FormatPrice(double price) const override;
    bool IsNumberText(cstr text) const override;

    std::optional<Symbol> ResolveSymbol(HWND parent, cstr typed) const override;
    CString GetSpotID(cstr symbol) const override { return CStaticKey(symbol).GetSpotID(); }
    CString GetTradeID(cstr symbol) const override { return NyDGetTradeID(symbol); }
    std::optional<CString> MakeFutureMProdID(cstr nearMonth, cstr farMonth) const override;
    CString GetSymbolListIDs(cstr list) const override;
    CString GetTSSymbolLists(int accountKind) const override;

    CString GetTradeMainUID() const override;
    HWND GetCurrentMainFrame() const override;
    std::vector<COLORREF> LoadSymbolColorList(int list) const override;
    int ShowMessage(HWND parent, cstr text, UINT style) const override;
    bool ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const override;
    bool ShowQuickTradeHelp(int text, HWND parent) const override;

private:
    CKeloLogHelperImp m_tradeLog{"WTrade"}, m_touchOrderLog{"MITrade"};
};

// Returns the price that the user's settings choose for the order bar, or 0 if there is none.
// Without a side only the last price can be chosen, because bid and ask depend on buying or
// selling.
double CKeloHelperImp::GetBarPrice(cstr symbol, char side, int dealType) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const CTPSettingType* market = settings ? settings->GetTPSettingType(dealType) : nullptr;
    if (!key || !market || (market->barPrice != CTPSettingType::Last && side == NyT_BS::None))
        return 0;
    // Two comparisons cover four cases. With OwnSide a buyer gets the bid and a seller the ask;
    // with the opposite setting a buyer gets the ask and a seller the bid. The value has no effect
    // when the setting is Last.
    const bool takesBid = (market->barPrice == CTPSettingType::OwnSide) == (side == NyT_BS::Buy);
    const int price = key->GetField(market->barPrice == CTPSettingType::Last ? Field::Last
                                    : takesBid                               ? Field::Bid
                                                                             : Field::Ask);
    // NO_VALUE and MARKET_PRICE are markers, not amounts, so they must not reach the conversion.
    return price == NO_VALUE || price == MARKET_PRICE ? 0 : key->PriceToDouble(price);
}

double CKeloHelperImp::GetNextTickPrice(cstr symbol, bool up, double price, cstr secondProduct) const
{
    // With a second product the price is a difference between two products. It moves by a flat 1,
    // as from 5 down to 4, and neither the price steps nor the day's limits of the first product
    // apply.
    if (!secondProduct.empty())
        return price + (up ? 1 : -1);
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    if (!key)
        return 0;
    // Rounds a fraction against the direction of the step, which would otherwise skip the nearest price.
    const double rounding = 0.4 / CStockMgr2::GetDecimalBase(*key);
    // With a base of 1, a start of 100.5 becomes 100.1 on the way up and 100.9 on the way down.
    // Rounded to the nearest, that is 100 and 101, and a step of 1 then leads to 101 and 100. A
    // price that is already whole stays the same, since 0.4 is less than half a unit.
    const int from = key->PriceFromDouble(up ? price - rounding : price + rounding);
    int next = up ? key->FindUpperPrice(from) : key->FindLowerPrice(from);
    // A limit that is zero or negative counts as no limit. Otherwise a step beyond it is pulled
    // back, so a step down from the lowest price returns that price.
    if (const int lowest = key->GetField(Field::LimitDown); lowest > 0)
        next = std::max(next, lowest);
    if (const int highest = key->GetField(Field::LimitUp); highest > 0)
        next = std::min(next, highest);
    return key->PriceToDouble(next);
}

// Reads the third column of the product's row in the contracts table. The result is 1 if the
// symbol has no product code, the row is missing or too short, or the text is not a number, so
// callers can multiply by it in each case.
double CKeloHelperImp::GetSymbolMultiplier(cstr symbol) const
{
    const CString product = CStaticKey(symbol).GetTextField(Field::ProductCode).value_or("");
    const TextRow* row = product.empty() ? nullptr : CStockKey::GetInfoStringArray(contractsTable, product);
    return row && row->size() > 2 ? ParseNumber<double>((*row)[2]).value_or(1) : 1;
}

int CKeloHelperImp::GetDecimalBase(cstr symbol) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    // An unknown symbol gives NO_VALUE, which callers must rule out before they divide by the
    // result.
    return key ? CStockMgr2::GetDecimalBase(*key) : NO_VALUE;
}

bool CKeloHelperImp::CheckTickTime(int tickSecs, CString& note) const
{
    const TickAge age = GetTickAge(tickSecs, NyDGetServerTime());
    // The note is replaced at each call, also by an empty one. It can hold text even when the tick
    // is usable.
    note = age.note;
    return age.isUsable;
}

CString CKeloHelperImp::GetQuoteFieldString(cstr symbol, int field) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    return key ? key->GetFieldText(field) : CString(NO_VALUE_TEXT);
}

CString CKeloHelperImp::FormatSourceValue(cstr symbol, int field) const
{
    const auto key = CStockMgr2::GetNewStockKey(symbol);
    // Formats the field as a price and checks it as one, whereas GetQuoteFieldString lets the key
    // choose the text for the field.
    return key ? PriceText(*key, key->GetField(field)) : CString(NO_VALUE_TEXT);
}

CString CKeloHelperImp::FormatPrice(double price) const
{
    // Four fixed decimals guarantee a point in the text, so the trimming of zeros stops there and
    // can't shorten the whole part: 120 becomes "120.0000", then "120.", then "120".
    std::string text = fmt::format("{:.4f}", price);
    text.erase(text.find_last_not_of('0') + 1);
    return text.ends_with('.') ? text.substr(0, text.size() - 1) : text;
}

bool CKeloHelperImp::IsNumberText(cstr text) const
{
    // Counts characters and does not parse. Half-typed input such as "5." passes, but a lone "-"
    // does not, for lack of a digit.
    return std::ranges::count(text, '-') < 2 && std::ranges::count(text, '.') < 2
           && text.find_first_of("0123456789") != CString::npos;
}

std::optional<IKeloHelper::Symbol> CKeloHelperImp::ResolveSymbol(HWND parent, cstr typed) const
{
    std::optional<CString> id = ResolveSymbolText(typed);
    // The user is asked only if the text is not clear by itself and there is a parent window for
    // the dialog. With a null parent the call ends without a symbol and without a dialog.
    if (CWnd* const owner = CWnd::FromHandle(parent); !id && owner)
        id = AskAlone(*owner, [&] { return AskForSymbol(owner, typed); });
    return id ? std::optional(Symbol{*id, GetSymbolInfoText(*id).value_or(*id)}) : std::nullopt;
}

std::optional<CString> CKeloHelperImp::MakeFutureMProdID(cstr nearMonth, cstr farMonth) const
{
    CString spread;
    return COrderUtil::MakeFutureMProdID(nearMonth, farMonth, spread) ? std::optional(spread) : std::nullopt;
}

CString CKeloHelperImp::GetSymbolListIDs(cstr list) const
{
    // An empty name stands for the first system list.
    return GetStockMgr()->GetSymbolListMgr().GetSymbolListIDs(list.empty() ? FIRST_SYSTEM_LIST_ID : list);
}

CString CKeloHelperImp::GetTSSymbolLists(int accountKind) const
{
    return CVELSymbolListMgr::GetTSSymbolLists(DealMgr()->GetActServiceTSID(), accountKind);
}

CString CKeloHelperImp::GetTradeMainUID() const
{
    const CTradeSvcAccount* const users = CTradeSvcAccountVector::FindActiveService();
    return users ? users->GetMainUID() : CString();
}

HWND CKeloHelperImp::GetCurrentMainFrame() const
{
    return GetMainFrame() ? GetMainFrame()->GetFrameWindow().m_hWnd : HWND();
}

std::vector<COLORREF> CKeloHelperImp::LoadSymbolColorList(int list) const
{
    constexpr int paletteCount = 3;
    // Numbers outside 0 to 2 give an empty list, so GetPalette is not called with them.
    return list >= 0 && list < paletteCount ? CColorSet::GetPalette(list) : std::vector<COLORREF>();
}

int CKeloHelperImp::ShowMessage(HWND parent, cstr text, UINT style) const
{
    return ShowMessageBox(CWnd::FromHandle(parent), text, style);
}

bool CKeloHelperImp::ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const
{
    CAnnounceDlg dialog(CWnd::FromHandle(parent), width, height);
    // The address wins if both are given; the HTML text is used only without one.
    url.empty() ? dialog.SetHtmlText(html) : dialog.SetHtmlUrl(url);
    dialog.SetBringToTop(true);
    return dialog.DoModal() == IDOK;
}

bool CKeloHelperImp::ShowQuickTradeHelp(int text, HWND parent) const
{
    constexpr int messages[] = {10011, 10004, 10007};  // the broker's numbers, by QuickTradeText
    // The text number is used as an index below, so it is checked first. A new value between Risks
    // and Help needs its own entry in the array.
    if (text < Risks || text > Help)
        return false;
    // The help text can only be closed, while the other texts ask for a yes or no.
    return ShowBrokerMessage(CWnd::FromHandle(parent), messages[text],
                             text == Help ? IDS_QUICK_TRADE_HELP : IDS_QUICK_TRADE,
                             text == Help ? CAnnounceDlg::Buttons::Close : CAnnounceDlg::Buttons::YesNo);
}

}  // namespace

// Decides whether a tick is recent enough to use, and explains in the note if it is dropped or
// ahead of the server. A negative server time means that none is known, and then no tick is
// usable.
TickAge GetTickAge(int tickSecs, int serverHhmmss)
{
    if (serverHhmmss < 0)
        return {false, fmt::format("NyDGetServerTime GetLength != 6 - {}", serverHhmmss)};
    // Splits the digits into hours, minutes and seconds: 90030 is 9 * 3600 + 0 * 60 + 30 = 32430.
    int now = serverHhmmss / 10000 * secsOfHour + serverHhmmss / 100 % 100 * secsOfMinute + serverHhmmss % 100;
    // A tick more than an hour ahead is taken as one from before midnight, and the server time
    // gets another day. A smaller lead counts as a difference between clocks. So a tick of 12:00
    // at a server time of 9:00 ends up 21 hours old and is dropped.
    const bool isPastMidnight = tickSecs - now > secsOfHour;
    now += isPastMidnight ? secsOfDay : 0;
    const char* remark = isPastMidnight ? " Server time add 24 Hour -" : "";
    // Must be tested before the age, which would be negative here. The tick is still used, and the
    // note records the lead.
    if (now < tickSecs)
        return {true, fmt::format("Future tick -{} ServerTime:{} < TickTime:{}", remark, ClockText(now),
                                  ClockText(tickSecs))};
    if (now - tickSecs >= oldestTickSecs)
        return {false,
                fmt::format("Drop tick -{} ServerTime:{} : TickTime:{}", remark, ClockText(now), ClockText(tickSecs))};
    return {true, {}};
}

IKeloHelper& GetKeloHelper()
{
    // Created at the first call and kept until the program ends; callers share it and must not
    // delete it.
    static CKeloHelperImp helper;
    return helper;
}
