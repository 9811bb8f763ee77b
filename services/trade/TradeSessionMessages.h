#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

// Sent to every main frame before and after another login ID becomes the active one; lParam: const ActiveUIDChange*.
constexpr UINT WM_ACTIVE_UID_CHANGING = WM_USER + 434;
constexpr UINT WM_ACTIVE_UID_CHANGED = WM_USER + 435;

struct ActiveUIDChange {
    CString tsid, uid;
};
