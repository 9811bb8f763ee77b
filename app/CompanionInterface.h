#pragma once

#include "platform/core/String.h"

// ICompanion controls the companion program for US stocks. If it does not run, Execk and ExecTick start it, or ask the
// user to install it first.
class ICompanion {
public:
    // True when this client has only end-of-day data of the symbol for the user, and he may look at it in the
    // companion.
    virtual bool IsOfferedFor(cstr symbol) const = 0;
    virtual bool IsOffered() const = 0;      // true when the user may see US stocks in the companion
    virtual void Execk(cstr symbol) = 0;     // opens the symbol's K-line chart
    virtual void ExecTick(cstr symbol) = 0;  // opens the symbol's chart of the day
    virtual void OpenPage(cstr pageNumber) = 0;
    // Shows a symbol list in the companion, if that runs. `type` is a ListType; `symbols` are joined with ","
    virtual void SyncSymbolList(int type, cstr listId, cstr listName, cstr symbols) = 0;

protected:
    ~ICompanion() = default;
};

// Returns the companion. Null before the program has started, and after it has ended.
ICompanion* GetCompanion();
void SetCompanion(ICompanion* companion);
