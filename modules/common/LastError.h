// The last error of this thread, for a failure that has to pass through calls which answer only yes or no.
// Where there is a choice, answer a Result.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <system_error>

class CWnd;

// The code is the number of the string that says it.
void velSetErrCode(UINT code);
void velSetErrException(const std::system_error& failure);  // has the system's own text
void velResetErrCode();

// Empty when there is no error.
CString velGetErrString();
void velShowErrMessage(CWnd* owner);
