// Converts the broker's texts into those of the trade layer, and back. A text that is no number counts as 0.
#pragma once

#include "platform/core/String.h"

namespace Ts {

using View = std::string_view;

// Convert codes of the trade layer, such as "1" for a purchase, into the broker's texts, such as "B", and back. An
// unknown code gives an empty text, "99" or "999".
CString SideToText(View code);
CString SideToCode(View text);
CString TimeInForceToText(View code);
CString TimeInForceToCode(View text);
CString CodeToSF(View market);
CString ZeroOneToCode(View text);
CString CheckStateCode(View action);   // returns `action`, or "99" if that is no step of an order
CString CheckStateCode2(View action);  // returns `action`, or "99" if that is no step of a conditional order

// "1" for a text that means yes, else "0".
CString YFlag(View text);
CString YFlagsToMask2(View first, View second);
CString YFlagsToMask3(View first, View second, View third);
CString YFlagsToMask4(View first, View second, View fourth);
CString SuccessFlag(View code);
CString StateFlagA(View state);
CString StateFlagB(View state);
CString StateFlagC(View state, View rejectFlag);  // returns "0" for fine, "1" for failed, "2" for rejected
CString ReachFlag(View reachType);

// DiffInts returns a - b. DiffByState and QtyByState return how much of an order was cancelled; 0 for an order that has
// failed, and for one whose present quantity the broker leaves out: it would count as cancelled.
CString DiffInts(View a, View b);
CString DiffByState(View ordered, View current, View state);
CString QtyByState(View ordered, View next, View current, View state);

// Return parts of a text like "yyyymmdd hhmmss", with or without milliseconds. Empty for any other text.
CString DateOf(View moment);
CString TimeOf(View moment);
CString TimeMsOf(View moment);

// Functions for a time like "hhmmss", with or without milliseconds
CString WholeSeconds(View time);
CString FormatTimeMs(View time);

CString MultiplyAmount(View price, View quantity);
CString FirstOf(View preferred, View other);
CString OrZero(View text);
// returns the code for success if `code` and `message` are empty, otherwise that for a failure
CString RowError(View code, View message);

}  // namespace Ts
