/*
 * Keeps one error text per thread, replaced by each new error. A code becomes text when it is set,
 * so a later change of language doesn't alter it.
 */
#include "modules/common/LastError.h"

#include "modules/common/Messages.h"

namespace {

thread_local CString lastErrorText;

}  // namespace

void velSetErrCode(UINT code)
{
    lastErrorText = LoadString(code);
}

void velSetErrException(const std::system_error& failure)
{
    lastErrorText = failure.code().message();
}

void velResetErrCode()
{
    lastErrorText.clear();
}

CString velGetErrString()
{
    return lastErrorText;
}

void velShowErrMessage(CWnd* owner)
{
    if (!lastErrorText.empty())
        velShowMessageStr(owner, velGetErrString(), MB_ICONERROR);
}
