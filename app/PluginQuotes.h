// What plug-ins may ask about prices and symbols. For the main thread.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

// Tells plug-ins about prices and symbols. Symbols are given by their ID in the quote service.
class IKeloHelper {
public:
    // Returns a field of the symbol's quote as text; "--" for an unknown symbol.
    virtual CString GetQuoteFieldString(cstr symbol, int field) const = 0;
    virtual CString GetSpotID(cstr symbol) const = 0;
    virtual CString GetDisplayID(cstr symbol) const = 0;
    virtual double GetNextTickPrice(cstr symbol, bool up, double price) const = 0;
    virtual double GetBarPrice(cstr symbol, char side, int dealType) const = 0;
    virtual double GetSymbolMultiplier(cstr symbol) const = 0;
    virtual int GetMaxVol(int dealType, int tradeType, cstr symbol) const = 0;
    virtual CString FormatPrice(double price) const = 0;
    virtual bool IsNumberText(cstr text) const = 0;
    // CheckTickTime returns false if a trade made at `tickSecs`, in seconds since midnight, is too old to be used.
    // `note` tells what is wrong with the time.
    virtual bool CheckTickTime(int tickSecs, CString& note) const = 0;
    // Returns the symbols of a list, joined with ",". An empty name stands for the first list.
    virtual CString GetSymbolListIDs(cstr list) const = 0;
    virtual CString GetTradeMainUID() const = 0;
    virtual int ShowMessage(HWND parent, cstr text, UINT style) const = 0;
    // Shows the page at `url` or, without one, the text in `html`. A width or height of 0 gives the usual size. Returns
    // true if the user has agreed.
    virtual bool ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const = 0;
    virtual void Log(int type, cstr text) const = 0;  // Writes the text to a log. `type` is an IKeloLogHelper::Type

protected:
    ~IKeloHelper() = default;
};
