// From the broker's texts to the trade layer's and back. What is no number counts as 0.
#pragma once

#include "platform/core/String.h"

namespace Ts {

using View = std::string_view;

// Codes; empty, "99" or "999" for what is not known
CString SideToText(View code);
CString SideToCode(View text);
CString TimeInForceToText(View code);
CString TimeInForceToCode(View text);
CString CodeToSF(View market);
CString ZeroOneToCode(View text);
CString CheckStateCode(View action);   // `action`: an order's step
CString CheckStateCode2(View action);  // `action`: a conditional order's step

// Flags
CString YFlag(View text);
CString YFlagsToMask2(View first, View second);
CString YFlagsToMask3(View first, View second, View third);
CString YFlagsToMask4(View first, View second, View fourth);
CString SuccessFlag(View code);
CString StateFlagA(View state);
CString StateFlagB(View state);
CString StateFlagC(View state, View rejectFlag);  // "0" fine, "1" failed, "2" rejected
CString ReachFlag(View reachType);

// Quantities. Those by state are the cancelled ones: none when the order has failed.
CString DiffInts(View a, View b);
CString DiffByState(View ordered, View current, View state);
CString QtyByState(View ordered, View next, View current, View state);

// For "yyyymmdd hhmmss", with or without milliseconds; empty for any other text
CString DateOf(View moment);
CString TimeOf(View moment);
CString TimeMsOf(View moment);

// For "hhmmss", with or without milliseconds
CString WholeSeconds(View time);
CString FormatTimeMs(View time);

CString MultiplyAmount(View price, View quantity);
CString FirstOf(View preferred, View other);
CString OrZero(View text);
CString RowError(View code, View message);  // the result code of one row among several

}  // namespace Ts
