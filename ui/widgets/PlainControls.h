// Controls that are those of the platform, or nearly.
#pragma once

#include "platform/controls/Edit.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/controls/ScrollBar.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/ToolTipCtrl.h"

using CFlatScrollbar = CScrollBar;     // is flat and follows the style by itself
using CNumSpinCtrl = CSpinButtonCtrl;  // use with UDS_SETBUDDYINT and a CNumEdit

// Without a text, the owner is asked by TTN_NEEDTEXT.
class CVELToolTip : public CToolTipCtrl {
public:
    BOOL AddWindowTool(CWnd* control, cstr text = "") { return AddTool(control, text); }
};

// Shows that work of unknown length is under way.
class CProgressCtrlEx : public CProgressCtrl {
public:
    void Start() { SetMarquee(TRUE); }
    void End() { SetMarquee(FALSE); }
};

// A field that has these ES_ styles however it is made.
template <DWORD Styles>
class CStyledEdit : public CEdit {
protected:
    void PreSubclassWindow() override
    {
        ModifyStyle(0, Styles);
        CEdit::PreSubclassWindow();
    }
};

using CNumEdit = CStyledEdit<ES_NUMBER>;
