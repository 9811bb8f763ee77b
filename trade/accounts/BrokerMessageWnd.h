#pragma once

#include "ui/html/HtmlMessageWnd.h"

// CBrokerMessageWnd: a numbered message of the active broker's configuration, inside a dialog.
class CBrokerMessageWnd : public CHtmlMessageWnd {
public:
    // Creates the window with message `number`. Returns false, and creates none, when the broker has no such message.
    bool Show(int number, CWnd& parent, const CRect& place, UINT id);
};
