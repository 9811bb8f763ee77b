#pragma once

#include "simulator/market/OrderBook.h"
#include "simulator/market/Outbox.h"
#include "simulator/market/PriceModel.h"
#include "simulator/market/TradingMarket.h"

// CTradingFloor: carries out for one symbol what the market has decided, such as a trade, a new order book or a new
// state.
class CTradingFloor {
public:
    CTradingFloor(const CPriceModel& model, COutbox& outbox, const std::vector<IMarketListener*>& listeners);

    // SetLive(false) is for hours that CMarket simulates in one go: their trades are stored, but not reported, and do
    // not change the order books. After SetLive(true), call Requote for each symbol to update its order book.
    void SetLive(bool isLive) { m_isLive = isLive; }
    bool IsLive() const { return m_isLive; }
    void SetTime(int seconds) { m_seconds = seconds; }
    int GetTime() const { return m_seconds; }

    bool IsTrading(const CInstrument& instrument) const;

    // Makes a trade at the bid or the ask, of about `sizeFactor` times the usual size.
    void TradeAtTouch(CInstrument& instrument, double sizeFactor = 1);

    // Makes all trades of a symbol whose session has ended before this market's day begins.
    void TradeNight(CInstrument& instrument);

    // Makes the trades of the night session until now. They lead from the last close to this morning's price.
    void TradeUntilMorning(CInstrument& futures);

    // Makes the trade that a tester asks for. The market goes on from its price, at which waiting orders can be filled.
    void TradeAt(CInstrument& instrument, int price, int volume);

    // Matches the odd lots that are left after the close, at the day's last price.
    void MatchOddLots(CInstrument& instrument);

    // Moves the order book to the fair price, as orders that come and go would.
    void Requote(CInstrument& instrument);
    void LayBook(CInstrument& instrument, Lot lot);

    // Changes the trading state. At the open and the close this makes the auction's trade.
    void SetState(CInstrument& instrument, char state);

    // Stores a new quote for the symbol and those that mirror it, and reports the change. `trade`: the trade that led
    // to it.
    void Publish(CInstrument& instrument, Lot lot, const Quote& quote, const Trade* trade = nullptr);
    void PublishFurther(CInstrument& instrument, FieldValues values);
    void PublishRow(CInstrument& instrument, int series, CInstrument::Row row);

private:
    void PublishLevel(CInstrument& spot, Quote quote, const Trade* trade);
    double QuotedPrice(const CInstrument& instrument) const;
    Touch TouchOf(const CInstrument& instrument, double fairPrice) const;
    int AuctionPrice(const CInstrument& instrument) const;
    void Execute(CInstrument& instrument, Lot lot, Touch touch, int price, int volume, char side);
    void TradeOddLot(CInstrument& instrument, double fairPrice);
    void TradeBill(CInstrument& bills, double fairRate, int volume);
    void HoldAuction(CInstrument& instrument, double shareOfDay);
    void SimulateMatch(CInstrument& instrument, Quote& quote);
    void SimulateOddMatch(CInstrument& instrument, Quote& quote, Touch touch);

    const CPriceModel& m_model;
    COutbox& m_outbox;
    const std::vector<IMarketListener*>& m_listeners;
    bool m_isLive = false;
    int m_seconds = 0;
};
