// Makes typed records from the rows of an answer. A record of one kind is read in the same way from all pages that give
// it.
#pragma once

#include "tsplugin/messages/Message.h"

namespace Ts {

RecordMaker StockOrderRecord();
RecordMaker StockFillRecord();
RecordMaker ConditionalStockOrderRecord();
RecordMaker SAOrderRecord();
RecordMaker SAVerdictRecord();

enum class Balances { Plain, Adjusted, OddSharesInCustody };
RecordMaker HoldingRecord(Balances balances);
CResultHolding::Group HoldingGroupOf(const CAnswerRow& row, int group, Balances balances);

RecordMaker FuturesOrderRecord();
RecordMaker FuturesFillRecord();
RecordMaker ConditionalFuturesOrderRecord();
RecordMaker PositionRecord();
RecordMaker OldPositionRecord();
RecordMaker PositionSumRecord();

RecordMaker OverseasOrderRecord();
RecordMaker OverseasFillRecord();
RecordMaker OverseasHoldingRecord();
RecordMaker OverseasBalanceRecord();

// Adds the record of a withdrawal, and sends the row unchanged.
Row BuildWithdrawal(Row row, const RowContext& context);

// Writes the broker's answer into the record of an order that was sent. The terms stay as they were sent, and so do
// values that the answer lacks.
// The state of an order is taken only from an answer of Mode 1, and never from a row that has failed.
void CompleteStockOrder(CResultOrderBase& order, const CAnswerRow& row);
void CompleteFuturesOrder(CResultOrderBase& order, const CAnswerRow& row);
void CompleteConditionalOrder(CResultOrderBase& order, const CAnswerRow& row);
void CompleteSAOrder(CResultOrderBase& order, const CAnswerRow& row);
void CompleteOverseasOrder(CResultOrderBase& order, const CAnswerRow& row);
void CompleteWithdrawal(CResultOrderBase& order, const CAnswerRow& row);

CString NetQuantity(View yesterday, View bought, View sold);

// Values that occur on many pages
inline const CValue side{SideToCode, "BS"};
inline const CValue side2{SideToCode, "BS2"};
inline const CValue timeInForce{TimeInForceToCode, "Cond"};
inline const CValue session{ZeroOneToCode, "Session"};
inline const CValue preOrder{YFlag, "IsPreOrder"};
inline const CValue action{CheckStateCode, "Action"};
inline const CValue stateClass{StateFlagC, "State", ""};
inline const CValue cancelled{DiffByState, "Qoriginal", "Qcurrent", "State"};
inline const CValue stockCancelled{QtyByState, "Qoriginal", "Qnext", "Qcurrent", "State"};
inline const CValue stockActions{YFlagsToMask3, "CanCancel", "CanModify", "CanHigh"};
inline const CValue futuresActions{YFlagsToMask2, "CanCancel", "CanModify"};
inline const CValue conditionalActions{YFlagsToMask3, "CanCancel", "CanExecute", "CanSuspend"};
inline const CValue createDate{DateOf, "CreateTime"};
inline const CValue createTime{TimeOf, "CreateTime"};
inline const CValue createTimeMs{TimeMsOf, "CreateTime"};
inline const CValue updateDate{DateOf, "UpdateTime"};
inline const CValue updateTime{TimeOf, "UpdateTime"};
inline const CValue updateTimeMs{TimeMsOf, "UpdateTime"};
inline const CValue confirmDate{DateOf, "ConfirmTime"};
inline const CValue confirmTime{TimeOf, "ConfirmTime"};
inline const CValue confirmTimeMs{TimeMsOf, "ConfirmTime"};
inline const CValue matchTime{WholeSeconds, "MatchTime"};
inline const CValue matchTimeMs{FormatTimeMs, "MatchTime"};
inline const CValue mode{OrZero, "Mode"};
inline const CValue rowError{RowError, "ErrCode", "ErrMsg"};
inline const CValue fillAmount{MultiplyAmount, "Price", "Qmatched"};
inline const CValue overseasActions{YFlagsToMask4, "CanCancel", "CanModify", "CanCancelPreDelete"};
inline const CValue overseasCancelled{DiffInts, "Qoriginal", "Qnext"};
inline const CValue netQuantity{NetQuantity, "QtyInfo1", "QtyInfo4", "QtyInfo5"};

}  // namespace Ts
