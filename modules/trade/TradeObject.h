// The program's own data for trade logins, and the trading dates that the trade services have sent. Any thread may
// call.
#pragma once

#include "modules/login/LoginTypes.h"
#include "protocol/broker/LoginRecords.h"

#include <optional>

// NyTInit comes first, NyTFini last. The values set in between are sent to the broker with every login.
BOOL NyTInit(cstr programId);  // FALSE without an id
void NyTSetVersionNum(cstr version);
BOOL NyTInitData(cstr applicationId);  // FALSE before NyTInit
void NyTSetExecOrderType(int type);
void NyTSetAuth(cstr dataKey);
NyT_CLIENT_INFO NyTGetClientInfo();
void NyTFini();

void NyTSetServerTime(int date, int hhmmss);

// Stores the trading dates of a trade service; `dateKind` is a TDateKind.
BOOL NyTSetTDate(cstr tsid, int dateKind, const VELS_TDATE& date);  // FALSE when `date` has no date
void NyTSetID2SubTT(cstr tsid, cstr id, int dateKind, int subKey);  // gives the product `id` the dates of this sub-key
void NyTSetSubTT2Session(cstr tsid, int subKey, int session);
void NyTTDateClearSubTTMap(cstr tsid);  // forgets which products have sub-keys, and the sessions of these

struct NyT_TDATE {
    int date = 0, next = 0;  // yyyymmdd; `next` is the trading date after `date`
    int session = 0;
    bool isOver = false;  // true: by the server's clock this date is over, but the service has not sent the next one
};

std::optional<NyT_TDATE> NyTGetTDate(cstr tsid, int dateKind, cstr id = {});

// Why NyTPInit has failed.
struct NyT_LAST_ERROR {
    enum Type : int { NoServerAddress = 1, NoConfiguration = 2, ConfigurationRefused = 3 };

    Type type = NoConfiguration;
    CString source, text;
};

std::optional<NyT_LAST_ERROR> NyTGetLastError();
void NyTSetLastError(std::optional<NyT_LAST_ERROR> error);
