// The quote service and its command service, as add-ins use them. For the main thread.
#pragma once

#include "protocol/feed/Events.h"

namespace NyDService {

class INyDServiceEvent {
public:
    virtual void OnQuoteEvent(const NyDNotify& notice) = 0;

protected:
    ~INyDServiceEvent() = default;
};

// Tells which symbols have changed. Their values are read through IKeloHelper.
class INyDService {
public:
    virtual bool Advise(INyDServiceEvent* events) = 0;  // false for null, and for one that was added before
    virtual void Unadvise(INyDServiceEvent* events) = 0;

    // Subscribes symbols, as IDs joined with ",". Returns the subscription's number; 0: failed.
    virtual int AddQuote(cstr symbols) = 0;
    virtual bool UpdateQuote(int subscription, cstr symbols) = 0;
    virtual bool RemoveQuote(int subscription) = 0;

    virtual int GetServerDate() const = 0;  // yyyymmdd; 0: unknown
    virtual int GetServerTime() const = 0;  // hhmmss; -1: unknown

protected:
    ~INyDService() = default;
};

}  // namespace NyDService

namespace NyDCmdSvr {

// Asks for symbols to be sorted by a field of their quotes, again and again.
struct SortRequest {
    CString symbols;  // IDs joined with ","
    int field = 0;    // a Field
    bool ascending = false;
    int intervalMs = 10'000;
};

class INyDCmdServiceEvent {
public:
    virtual void OnCmdResult(int command, cstr symbols) = 0;  // the IDs in their new order

protected:
    ~INyDCmdServiceEvent() = default;
};

// Sorts lists of symbols while quotes come.
class INyDCmdService {
public:
    virtual int CreateCommand(const SortRequest& request, INyDCmdServiceEvent& events) = 0;  // returns its number
    // A command works from its ResumeCommand on. False for an unknown number.
    virtual bool ResumeCommand(int command) = 0;
    virtual bool SuspendCommand(int command) = 0;
    virtual bool RemoveCommand(int command) = 0;

protected:
    ~INyDCmdService() = default;
};

}  // namespace NyDCmdSvr
