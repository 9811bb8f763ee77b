#pragma once

#include "ui/html/HtmlMessageWnd.h"

// CBrokerMessageWnd: a numbered message of the active broker's configuration, inside a dialog.
class CBrokerMessageWnd : public CHtmlMessageWnd {
public:
    // Returns false, and creates no window, when the broker has no message with this number.
    bool Show(int number, CWnd& parent, const CRect& place, UINT id);
};
