#pragma once

#include "platform/bars/ToolBar.h"

class CFont;
class CVELSymbolEditComboBox;

// A symbol box inside a pane or dialog. Make it with CreateToolBar and CreateSymbolCombo, and place the bar yourself;
// the field takes the bar's whole size. The parent gets Notification{CBN_XTP_EXECUTE, ID_SYMBOL_COMBO}, also when the
// field loses the focus.
class CVELSymbolEditToolBar : public CXTPToolBar {
public:
    static constexpr UINT ID_SYMBOL_COMBO = 5030;
    // WM_SHOW_DELAY_OVER tells the owner that it is time to show the bar: two seconds have passed since ShowBar(TRUE,
    // ...).
    static constexpr UINT WM_SHOW_DELAY_OVER = WM_USER + 615;

    void CreateSymbolCombo(int width);
    CVELSymbolEditComboBox* GetCombo() const { return m_combo; }

    CString GetSymbolText() const;
    void SetSymbolText(cstr text);
    bool IsSymbolWindow(const CWnd* window) const;  // true for the edit field and its drop-down list
    void FocusSymbolEdit();

    void SetBarFont(const CFont& font);
    void SetBackColor(COLORREF color);
    void SetTextColor(COLORREF color);
    int CalcComboWidth(cstr text) const;
    int GetComboHeight() const;

    // Shows the bar. With `delayed` the bar stays hidden, but its owner gets WM_SHOW_DELAY_OVER two seconds later.
    // Further delayed calls do nothing until HideBar(TRUE).
    void ShowBar(BOOL delayed, BOOL focus);
    void HideBar(BOOL cancel);

    CRect GetToolBarBorder() const override { return {}; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSize(UINT type, int cx, int cy);
    void OnTimer(UINT_PTR id);

    void RedrawAll();

    CVELSymbolEditComboBox* m_combo = nullptr;
    bool m_showAsked = false;
};
