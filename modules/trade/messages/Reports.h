// Reads the reports in an AccountUpdate, for the classes that write them as records.
#pragma once

#include "modules/trade/BrokerLink.h"

// OrderReport: an event in the life of an order.
struct OrderReport {
    const NyTP_QUERYORDER_RECORD& order;
    const NyTP_ORDER_DETAIL& detail;

    bool IsFill() const { return detail.action == DetailAction::Fill; }
    bool IsOddLot() const
    {
        return order.tradeType == NyT_TT::OddAfterHours || order.tradeType == NyT_TT::OddInSession;
    }
    bool IsOption() const
    {
        return order.tradeType == NyT_TT::Options || order.tradeType == NyTP_TTType::OptionCombination;
    }
    bool HasTwoLegs() const { return !order.product2.empty(); }
    bool CountsShares() const { return IsOddLot() || order.tradeType == NyT_TT::Emerging; }
    int UnitsOf(int quantity) const { return CountsShares() ? quantity : quantity / order.lotSize; }
    double LegPrice(int leg) const;
    char OffsetDigit() const;
};

// The new reports in an update, sorted by time. Leaves out refusals that were the direct answer to an order.
std::vector<OrderReport> NewReportsOf(const AccountUpdate& update);

char SideLetter(int side);

// A text record with fields at fixed positions. Unused places are blank. Text that does not fit is cut off.
class CFixedRecord {
public:
    explicit CFixedRecord(std::size_t length)
        : m_text(length, ' ')
    {
    }

    CFixedRecord& Text(std::size_t at, std::size_t width, std::string_view text);
    CFixedRecord& Letter(std::size_t at, char letter) { return Text(at, 1, {&letter, 1}); }
    CFixedRecord& Number(std::size_t at, std::size_t width, double number);  // rounds the number and adds leading zeros

    cstr GetText() const { return m_text; }

private:
    CString m_text;
};
