#pragma once

#include "platform/bars/TabControl.h"

// The tabs of a trade window. The views are its children, but it does not delete them.
class CVeltMainTab : public CXTPTabControl {
public:
    static constexpr UINT HOST_ID = 6945, CONTAINER_ID = 6946;

    // Adds a tab for `view`. If that is null, SetItemPage must set the view when the tab is first selected.
    int InsertView(int index, cstr caption, const CWnd* view = nullptr)
    {
        return InsertItem(index, caption, view ? view->GetSafeHwnd() : HWND());
    }

protected:
    BOOL PreCreateWindow(CREATESTRUCT& cs) override
    {
        cs.dwExStyle |= WS_EX_CONTROLPARENT;  // lets the Tab key reach the selected view
        return CXTPTabControl::PreCreateWindow(cs);
    }
};
