#pragma once

#include "platform/core/String.h"

// The companion program for US stocks, as the windows of the client see it. What needs it starts it, or has the user
// install it first.
class ICompanion {
public:
    virtual bool IsOfferedFor(cstr symbol) const = 0;  // it shows what the client itself may not
    virtual bool IsOffered() const = 0;                // the user has a right to US data
    virtual void Execk(cstr symbol) = 0;               // its K-line chart
    virtual void ExecTick(cstr symbol) = 0;            // its day
    virtual void OpenPage(cstr pageNumber) = 0;
    // Only to one that runs; a ListType and the list's symbols, joined with ","
    virtual void SyncSymbolList(int type, cstr listId, cstr listName, cstr symbols) = 0;

protected:
    ~ICompanion() = default;
};

// Null before the start and after the end.
ICompanion* GetCompanion();
void SetCompanion(ICompanion* companion);
