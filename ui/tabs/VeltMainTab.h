#pragma once

#include "platform/bars/TabControl.h"

// The tabs of a trade window. Its views are its children; it places them but does not own them.
class CVeltMainTab : public CXTPTabControl {
public:
    static constexpr UINT HOST_ID = 6945, CONTAINER_ID = 6946;

    // A tab without a view gets one by SetItemPage when it is first chosen.
    int InsertView(int index, cstr caption, const CWnd* view = nullptr)
    {
        return InsertItem(index, caption, view ? view->GetSafeHwnd() : HWND());
    }

protected:
    BOOL PreCreateWindow(CREATESTRUCT& cs) override
    {
        cs.dwExStyle |= WS_EX_CONTROLPARENT;  // in a dialog Tab reaches the view in front
        return CXTPTabControl::PreCreateWindow(cs);
    }
};
