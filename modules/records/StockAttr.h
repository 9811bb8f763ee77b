#pragma once

#include "modules/quotes/QuoteTypes.h"

// How FormatField writes a value.
enum class TextOption {
    Plain,  // price changes have their sign, dates their slashes
    Bare,   // a change without its sign, for cells that draw a triangle; dates as yyyymmdd
};

constexpr const char* NO_VALUE_TEXT = "--";

// CStockAttr: attributes of a symbol that stay the same for a trading day. Any thread may read it; a copy costs one
// pointer. Prices are integers scaled by GetDecimalPt(). Without a symbol every function returns an empty text, 0 or
// NO_VALUE.
class CStockAttr {
public:
    CStockAttr();
    explicit CStockAttr(SharedAttr attr);

    bool IsKnown() const { return m_attr->handle != 0; }
    const BaseAttr& GetBaseAttr() const { return *m_attr; }
    cstr GetID() const { return m_attr->id; }
    // The contract month for which a symbol such as "near month" stands; empty for all others.
    cstr GetReadID() const { return m_attr->readId; }
    bool IsMyID(cstr id) const;  // compares `id` with GetID and GetReadID, without regard to case
    cstr GetName() const { return m_attr->name; }
    cstr GetCurrency() const { return m_attr->currency; }
    cstr GetSpotID() const { return m_attr->spotId; }
    int GetSymbolType() const { return m_attr->type; }
    int GetSubType() const { return m_attr->subType; }
    int GetExchID() const { return m_attr->exchange; }
    cstr GetSubExchange() const { return m_attr->subExchange; }  // "T" listed, "O" over the counter
    bool IsIndex() const;
    bool IsSpread() const;    // prices of a spread may be 0 and below
    bool HasExpired() const;  // true: a contract whose last trading day is over

    // Returns the value of a field that needs no quote: type, exchange, unit, decimals, company data ...
    int GetFieldValue(int field) const;
    double GetDoubleFieldValue(int field) const;
    // Returns the text of a field; nullopt unless the field is a text, such as a name.
    std::optional<CString> GetTextField(int field) const;

    // Returns the text of an extended attribute. `attribute` is an ExtAttr. The parts of the text have the keys "V1",
    // "V2" ...
    CString GetExtendAttr(int attribute) const;
    std::optional<CString> GetExtAttrField(int attribute, cstr key = "V1") const;
    std::optional<int> GetExtAttrIntField(int attribute, cstr key = "V1") const;
    static std::optional<CString> ParseExtAttr(cstr text, cstr key);

    // The hours of session 0 to 3 as HHMMhhmm; -1: no such session. TradeSessions.h has them in seconds.
    int GetTradeTime(int session) const;
    int GetOddTradeTime(int session) const;

    // The decimals of prices, and the prices that the exchange allows. A function that is given NO_VALUE returns
    // NO_VALUE.
    int GetDecimalPt() const { return m_attr->decimals; }
    int FindSpread(int price) const;      // the step at that price, at least 1
    int FindUpperPrice(int price) const;  // the next valid price above
    // The next valid price below; the lowest price returns itself, except for spreads
    int FindLowerPrice(int price) const;
    int CheckUpperPrice(int price) const;  // `price` itself if it is valid, else the next valid price above
    int CheckLowerPrice(int price) const;
    double PriceToDouble(int price) const;
    int PriceFromDouble(double price) const;
    static bool IsScaledByDecimals(int field);  // true for prices and price changes

    // Functions that write a price or another value as text; "--" for NO_VALUE.
    CString GetPriceString(int price) const;
    CString GetPriceChangeString(int price, int reference) const;        // "+1.50"
    static CString GetPriceChangeRatioString(int price, int reference);  // "+1.23%"
    CString FormatField(int field, double value, TextOption option = TextOption::Plain) const;

    // Functions that calculate with integers. The result is NO_VALUE if an argument is, or if the divisor is 0.
    static int CalcPriceDiff(int price, int reference);
    static int CalcPriceRatio(int difference, int reference);  // hundredths of a percent
    static int CalcVolumeAverage(int volume, int count);       // the average times 100, so that two decimals stay

    // True when the traded value counts as the symbol's volume, as for indices.
    static bool IsShowStockValueFieldAsVol(int symbolType);

protected:
    void SetBaseAttr(SharedAttr attr);

private:
    SharedAttr m_attr;  // never null
};

// The attributes of a symbol, without quote and subscription.
class CStaticKey : public CStockAttr {
public:
    explicit CStaticKey(cstr id);

    // Sets `text` to the field's value as the user reads it, and returns the value, or 0 for a text. For an unknown
    // symbol or field, `text` is "--" and the result NO_VALUE.
    int GetFieldString(int field, CString& text) const;
    static int GetFieldString(cstr id, int field, CString& text) { return CStaticKey(id).GetFieldString(field, text); }
};

// Cuts off the fraction. NO_VALUE when the value does not fit into an int.
int ToFieldValue(double value);
