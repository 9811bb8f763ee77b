// The program's data for the trade side, and the trading dates that it hands back. Any thread may call.
#pragma once

#include "modules/login/LoginTypes.h"
#include "protocol/broker/LoginRecords.h"

#include <optional>

// Start and end. What is set in between goes to the broker with every login.
BOOL NyTInit(cstr programId);  // FALSE without an id
void NyTSetVersionNum(cstr version);
BOOL NyTInitData(cstr applicationId);  // FALSE before NyTInit
void NyTSetExecOrderType(int type);
void NyTSetAuth(cstr dataKey);
NyT_CLIENT_INFO NyTGetClientInfo();
void NyTFini();

void NyTSetServerTime(int date, int hhmmss);

// Trading dates by service, TDateKind and sub-key.
BOOL NyTSetTDate(cstr tsid, int dateKind, const VELS_TDATE& date);  // FALSE without a date
void NyTSetID2SubTT(cstr tsid, cstr id, int dateKind, int subKey);  // a product that keeps dates of its own
void NyTSetSubTT2Session(cstr tsid, int subKey, int session);
void NyTTDateClearSubTTMap(cstr tsid);  // undoes the two above

struct NyT_TDATE {
    int date = 0;  // yyyymmdd
    int session = 0;
    bool isOver = false;  // by the server's clock the next date has begun; it has not been handed in yet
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
