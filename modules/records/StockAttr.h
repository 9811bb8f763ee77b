#pragma once

#include "modules/quotes/QuoteTypes.h"

// How a value is written.
enum class TextOption {
    Plain,  // changes carry their sign, dates their slashes
    Bare,   // a change without its sign, for cells that draw a triangle; dates as yyyymmdd
};

constexpr const char* NO_VALUE_TEXT = "--";

// CStockAttr: attributes of a symbol that stay the same for a trading day. Any thread may read it; a copy costs one
// pointer. Prices are integers scaled by GetDecimalPt(). Without a symbol every answer is empty, 0 or NO_VALUE.
class CStockAttr {
public:
    CStockAttr();
    explicit CStockAttr(SharedAttr attr);

    // Identity
    bool IsKnown() const { return m_attr->handle != 0; }
    const BaseAttr& GetBaseAttr() const { return *m_attr; }
    cstr GetID() const { return m_attr->id; }
    cstr GetReadID() const { return m_attr->readId; }  // the real month of a continuous contract; else empty
    bool IsMyID(cstr id) const;                        // id or read id, without regard to case
    cstr GetName() const { return m_attr->name; }
    cstr GetCurrency() const { return m_attr->currency; }
    cstr GetSpotID() const { return m_attr->spotId; }
    int GetSymbolType() const { return m_attr->type; }
    int GetSubType() const { return m_attr->subType; }
    int GetExchID() const { return m_attr->exchange; }
    cstr GetSubExchange() const { return m_attr->subExchange; }  // "T" listed, "O" over the counter
    bool IsIndex() const;
    bool IsSpread() const;  // prices of a spread may be 0 and below

    // Fields that need no quote: type, exchange, unit, decimals, company data ...
    int GetFieldValue(int field) const;
    double GetDoubleFieldValue(int field) const;
    // Nothing unless the field is a text, such as a name.
    std::optional<CString> GetTextField(int field) const;

    // Extended attributes, by ExtAttr; keys are "V1", "V2" ...
    CString GetExtendAttr(int attribute) const;
    std::optional<CString> GetExtAttrField(int attribute, cstr key = "V1") const;
    std::optional<int> GetExtAttrIntField(int attribute, cstr key = "V1") const;
    static std::optional<CString> ParseExtAttr(cstr text, cstr key);

    // Session 0 to 3 as HHMMhhmm; -1: none. TradeSessions.h has them as seconds.
    int GetTradeTime(int session) const;
    int GetOddTradeTime(int session) const;

    // The price grid, mirrored below 0. NO_VALUE stays NO_VALUE.
    int GetDecimalPt() const { return m_attr->decimals; }
    int FindSpread(int price) const;       // the step at that price, at least 1
    int FindUpperPrice(int price) const;   // the next price above
    int FindLowerPrice(int price) const;   // the next below; the lowest price stays, except of spreads
    int CheckUpperPrice(int price) const;  // itself when on the grid, else the next above
    int CheckLowerPrice(int price) const;
    double PriceToDouble(int price) const;
    int PriceFromDouble(double price) const;
    static bool IsScaledByDecimals(int field);  // prices and their changes

    // Texts; NO_VALUE gives "--".
    CString GetPriceString(int price) const;
    CString GetPriceChangeString(int price, int reference) const;        // "+1.50"
    static CString GetPriceChangeRatioString(int price, int reference);  // "+1.23%"
    CString FormatField(int field, double value, TextOption option = TextOption::Plain) const;

    // NO_VALUE when an argument is, or when nothing can be divided.
    static int CalcPriceDiff(int price, int reference);
    static int CalcPriceRatio(int difference, int reference);  // hundredths of a percent
    static int CalcVolumeAverage(int volume, int count);       // hundredths

    // Whether the traded value is the symbol's volume, as that of indices is.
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

    // Answers the value, 0 for a text; NO_VALUE and "--" when symbol or field is unknown.
    int GetFieldString(int field, CString& text) const;
    static int GetFieldString(cstr id, int field, CString& text) { return CStaticKey(id).GetFieldString(field, text); }
};

// Cuts off the fraction; what an int cannot hold becomes NO_VALUE.
int ToFieldValue(double value);
