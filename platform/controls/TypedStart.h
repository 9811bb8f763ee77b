#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <chrono>
#include <functional>

// CTypedStart: what the user types into a list to find a row. Characters typed in quick succession spell the beginning
// of the row's text.
class CTypedStart {
public:
    // Returns the row that `character` leads to; -1: none. `from` is the present row. `find` returns the first row
    // after `after` whose text begins with `start`, and goes on from the top of the list.
    int FindRow(int from, UINT character, const std::function<int(int after, cstr start)>& find);

private:
    CString m_text;
    std::chrono::steady_clock::time_point m_typedAt;
};
