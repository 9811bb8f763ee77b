// Controls that need little or no code beyond the platform's classes.
#pragma once

#include "platform/controls/Edit.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/controls/ScrollBar.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/ToolTipCtrl.h"

using CFlatScrollbar = CScrollBar;     // every CScrollBar is flat, so this is only another name
using CNumSpinCtrl = CSpinButtonCtrl;  // use it with the style UDS_SETBUDDYINT and a CNumEdit

// CVELToolTip: tool tips for the controls of a window. If a control was added without a text, its parent is asked for
// the text with TTN_NEEDTEXT.
class CVELToolTip : public CToolTipCtrl {
public:
    BOOL AddWindowTool(CWnd* control, cstr text = "") { return AddTool(control, text); }
};

// Shows that the program is busy, if it is not known for how long.
class CProgressCtrlEx : public CProgressCtrl {
public:
    void Start() { SetMarquee(TRUE); }
    void End() { SetMarquee(FALSE); }
};

// A text field that always has the ES_ styles in `Styles`, whether created by a template or in code.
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
