#include "simulator/host/MarketCommands.h"

#include "simulator/host/MarketFeed.h"

namespace {

using Arguments = const CCommandArguments&;

constexpr int MOST_VOLUME = 1'000'000;

CommandAnswer UnknownSymbol()
{
    return CommandAnswer::Error("unknown symbol, or one without quotes");
}

// Finds the instrument that a tester's command changes. For an ID such as "near month" that is the contract whose
// quotes it shows. The options' spot shows the index, but is changed alone, until the index moves again.
CInstrument* FindQuoted(CMarket& market, const CString& id)
{
    CInstrument* found = market.Instruments().Find(id);
    if (!found || !found->isListed || found->GetProfile().pricing == Pricing::None)
        return nullptr;
    const bool isMade = found->GetProfile().pricing == Pricing::Mirror && !IsIndex(found->source->Attr());
    return isMade ? found->source : found;
}

CommandAnswer SetPrice(CMarket& market, Arguments arguments)
{
    const std::optional<double> wanted = arguments.Number(1, -1e6, 1e6);
    const std::optional<int> volume = arguments.Count() > 2 ? arguments.Integer(2, 1, MOST_VOLUME) : 1;
    if (!wanted || !volume || arguments.Count() > 3)
        return CommandAnswer::Error("usage: price SYMBOL PRICE [VOLUME]");
    CInstrument* instrument = FindQuoted(market, arguments.Word(0));
    if (!instrument)
        return UnknownSymbol();
    if (instrument->GetProfile().pricing == Pricing::Members)
        return CommandAnswer::Error("this index follows its members");
    if (!market.Floor().IsTrading(*instrument))
        return CommandAnswer::Error("the symbol is not trading now");

    const BaseAttr& attr = instrument->Attr();
    const Quote& quote = instrument->Current();
    const int price = NearestPrice(attr, *wanted * PriceScale(attr));
    if (std::abs(price - *wanted * PriceScale(attr)) > 1e-3)
        return CommandAnswer::Error("not a valid price; the nearest is " + PriceText(attr, price));
    if (quote.limitUp != NO_VALUE && (price < quote.limitDown || price > quote.limitUp))
        return CommandAnswer::Error(fmt::format("outside the limits {} to {}", PriceText(attr, quote.limitDown),
                                                PriceText(attr, quote.limitUp)));
    market.Floor().TradeAt(*instrument, price, *volume);
    return CommandAnswer::Ok();
}

CommandAnswer Halt(CMarket& market, Arguments arguments)
{
    const std::optional<int> isHalted = arguments.Integer(1, 0, 1);
    if (!isHalted || arguments.Count() != 2)
        return CommandAnswer::Error("usage: halt SYMBOL 0/1");
    CInstrument* instrument = FindQuoted(market, arguments.Word(0));
    if (!instrument)
        return UnknownSymbol();
    if (instrument->GetProfile().pricing == Pricing::Members)
        return CommandAnswer::Error("this index follows its members");
    market.SetHalted(*instrument, *isHalted == 1);
    return CommandAnswer::Ok();
}

bool IsAboutSymbol(int event)
{
    using namespace NyDEvent;
    for (const int known :
         {Sunrise, SymbolChange, SymbolTick, SymbolTickListChange, DBDataChange, TADataChange, HistDataChange,
          StockNewsHeadline, StockNewsText, SymbolFixPageChange, SymbolTickArray, PastDayLoaded}) {
        if (event == known)
            return true;
    }
    return false;
}

// Sets the details of an event to the numbers that a tester has typed. Those left out are 0.
bool ReadDetail(NyDNotify& notice, Arguments values)
{
    bool isValid = true;
    const auto number = [&](int index) {
        const auto value = index < values.Count() ? values.Integer(index, 0, std::numeric_limits<int>::max()) : 0;
        isValid = isValid && value;
        return value.value_or(0);
    };

    using namespace NyDEvent;
    switch (notice.event) {
    case SystemStatus: notice.detail = StatusDetail{number(0)}; break;
    case ExchChange:
    case TradeInfoChange:
    case KeloTradeInfoChange:
    case KeloExtendDataChange:
    case ExchChangeStart:
    case ExchChangeEnd: notice.detail = ExchangeDetail{number(0)}; break;
    case ExchSymbolChange:
        notice.detail = ExchangeDetail{number(0), ExchangeDetail::Change(number(1) % 3), Split(values.Word(2), ',')};
        break;
    case SymbolChange:
    case SymbolTick: notice.detail = SeriesDetail{values.Count() > 0 ? SeriesOf(number(0) % 64) : SeriesSet()}; break;
    case SymbolTickListChange: notice.detail = StretchDetail{number(0), number(1), number(2)}; break;
    case DBDataChange:
    case InfoDataChange:
    case MsgData: notice.detail = NumberDetail{number(0)}; break;
    case TADataChange:
    case HistDataChange: notice.detail = HistoryDetail{number(0), number(1), values.Word(2)}; break;
    case GroupTypeChange:
    case GroupChange: notice.detail = GroupDetail{number(0), values.Word(1)}; break;
    case NewsProviderChange:
    case NewsSunrise:
    case NewsTick:
    case NewsTickList:
    case NewsText:
    case StockNewsHeadline:
    case StockNewsText: notice.detail = NewsDetail{values.Word(0), number(1), number(2), number(3)}; break;
    case Relogin:
    case PastDayLoaded: notice.detail = TimeDetail{number(0), number(1)}; break;
    case WarningMsg: notice.detail = WarningDetail{number(0), number(1), number(2) != 0}; break;
    }
    return isValid;
}

CommandAnswer SendEvent(CMarket& market, Arguments arguments)
{
    const std::optional<int> event = arguments.Integer(0, 0, NyDEvent::MsgData);
    if (!event)
        return CommandAnswer::Error("usage: event NUMBER [SYMBOL] VALUES (NUMBER 0 to 49)");
    NyDNotify notice{*event};
    if (IsAboutSymbol(*event)) {
        const SharedAttr attr = market.Attr(market.Find(arguments.Word(1)));
        if (!attr)
            return UnknownSymbol();
        notice.symbol = attr->id;
        notice.handle = attr->handle;
    }
    const std::string values = arguments.Rest(IsAboutSymbol(*event) ? 2 : 1);
    if (!ReadDetail(notice, CCommandArguments(values)))
        return CommandAnswer::Error("a value of this event must be a number");
    market.Outbox().Add(std::move(notice));
    return CommandAnswer::Ok();
}

// Sends the XML to the client. Its root element tells whether it is a system message or which class of push message.
CommandAnswer SendServerMessage(ServiceContext& context, CMarket& market, Arguments arguments)
{
    const CString xml = arguments.Rest(0);
    if (xml.Find('<') != 0)
        return CommandAnswer::Error("usage: message XML");
    const CString pushClass = xml.Contains("<UserMsg")       ? "001"
                              : xml.Contains("<XSMsg")       ? "002"
                              : xml.Contains("<XSMarketMsg") ? "003"
                                                             : "000";
    const std::string emptyHeader(sizeof(std::int32_t), '\0');
    if (xml.Contains("<RTMsg"))
        context.announcements.With([&](std::vector<CString>& sent) { sent.push_back(xml); });
    market.Outbox().Add(xml.Contains("<RTMsg") ? ServerMessage{MessageKind::System, xml}
                                               : ServerMessage{MessageKind::Push, pushClass + emptyHeader + xml});
    return CommandAnswer::Ok();
}

}  // namespace

void AddMarketCommands(ServiceContext& context, CMarket& market, CMarketFeed& feed)
{
    CCommands& commands = context.commands;
    commands.Add("price", std::bind_front(SetPrice, std::ref(market)));
    commands.Add("halt", std::bind_front(Halt, std::ref(market)));
    commands.Add("event", std::bind_front(SendEvent, std::ref(market)));
    commands.Add("message", std::bind_front(SendServerMessage, std::ref(context), std::ref(market)));

    commands.Add("news", [&](Arguments arguments) {
        if (arguments.Count() == 0)
            return CommandAnswer::Error("usage: news TEXT");
        feed.News().Flash(arguments.Rest(0), context.clock.Now());
        return CommandAnswer::Ok();
    });

    for (const auto& [name, send] : {std::pair{"alert", &CSignalDesk::SendAlert}, {"signal", &CSignalDesk::Signal}}) {
        commands.Add(name, [&, send = send](Arguments arguments) {
            const CInstrument* instrument = FindQuoted(market, arguments.Rest(0));
            if (!instrument)
                return UnknownSymbol();
            const auto list = std::ranges::find(ALERT_LISTS, instrument->Attr().exchange, &AlertList::exchange);
            (feed.SignalDesk().*send)(list == std::end(ALERT_LISTS) ? ALERT_LISTS[0] : *list, *instrument,
                                      context.clock.Now());
            return CommandAnswer::Ok();
        });
    }
}
