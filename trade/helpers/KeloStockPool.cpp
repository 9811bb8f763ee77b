#include "modules/trade/logic/StockMgr2.h"
#include "trade/helpers/KeloHelper.h"

namespace {

// The pool that all trade windows share.
class CKeloStockPool final : public IKeloStockPool {
public:
    bool AddSymbol(cstr symbol) override { return TradeHub()->AddPoolStockKey(symbol); }
    void RemoveSymbol(cstr symbol) override { TradeHub()->DelPoolStockKey(symbol); }
    bool HasSymbol(cstr symbol) const override { return Find(symbol); }

    int GetField(cstr symbol, int field) const override { return Ask(symbol, &CStockKey::GetField, field); }
    int GetFieldString(cstr symbol, int field, CString& text) const override
    {
        text = NO_VALUE_TEXT;
        const CStockKey* key = Find(symbol);
        return key ? key->GetFieldString(field, text) : NO_VALUE;
    }

    int GetTickCount(cstr symbol, int series) const override
    {
        CStockKey* key = Find(symbol);
        if (!key)
            return 0;
        key->UpdateTick(series);
        return key->GetTickCurrentIndex(series);
    }
    int GetTickField(cstr symbol, int series, int index, int field) const override
    {
        return Ask(symbol, &CStockKey::GetTickField, series, index, field);
    }
    int GetTickFieldString(cstr symbol, int series, int number, int field, CString& text) const override
    {
        text = NO_VALUE_TEXT;
        return GetTickCount(symbol, series) > 0 ? Find(symbol)->GetTickFieldString(series, number - 1, field, text)
                                                : NO_VALUE;
    }

    int GetDecimalPt(cstr symbol) const override { return Find(symbol) ? Find(symbol)->GetDecimalPt() : 0; }
    int FindSpread(cstr symbol, int price) const override { return Ask(symbol, &CStockKey::FindSpread, price); }
    int FindUpperPrice(cstr symbol, int price) const override { return Ask(symbol, &CStockKey::FindUpperPrice, price); }
    int FindLowerPrice(cstr symbol, int price) const override { return Ask(symbol, &CStockKey::FindLowerPrice, price); }
    int CheckUpperPrice(cstr symbol, int price) const override
    {
        return Ask(symbol, &CStockKey::CheckUpperPrice, price);
    }
    CString GetPriceString(cstr symbol, int price) const override
    {
        return Find(symbol) ? Find(symbol)->GetPriceString(price) : CString(NO_VALUE_TEXT);
    }

private:
    static CStockKey* Find(cstr symbol) { return TradeHub()->GetPoolStockKey(symbol); }

    template <class Question, class... Arguments>
    static int Ask(cstr symbol, Question question, Arguments... arguments)
    {
        const CStockKey* key = Find(symbol);
        return key ? (key->*question)(arguments...) : NO_VALUE;
    }
};

}  // namespace

IKeloStockPool& GetKeloStockPool()
{
    static CKeloStockPool pool;
    return pool;
}
