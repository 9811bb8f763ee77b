#pragma once

#include "platform/core/String.h"

// The companion program for US stocks, as the windows of the client see it. What needs it starts it, or has the user
// install it first.
class ICompanion {
public:
    // true: the companion shows this symbol, which the client may not
    virtual bool IsOfferedFor(cstr symbol) const = 0;
    virtual bool IsOffered() const = 0;      // the user has a right to US data
    virtual void Execk(cstr symbol) = 0;     // opens the symbol's K-line chart
    virtual void ExecTick(cstr symbol) = 0;  // opens the symbol's day
    virtual void OpenPage(cstr pageNumber) = 0;
    // Does nothing unless the companion runs. `type` is a ListType; `symbols` are joined with ","
    virtual void SyncSymbolList(int type, cstr listId, cstr listName, cstr symbols) = 0;

protected:
    ~ICompanion() = default;
};

// Null before the start and after the end.
ICompanion* GetCompanion();
void SetCompanion(ICompanion* companion);
