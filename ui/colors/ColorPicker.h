#pragma once

#include "ui/colors/ColorPopup.h"

class CDataExchange;

// A button that shows a colour and opens the palette. After a choice, the parent gets CPN_XT_SELENDOK.
class CComClrBtn : public CControl {
public:
    COLORREF GetColor() const { return m_color; }
    void SetColor(COLORREF color);

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    std::optional<COLORREF> m_defaultColor;

private:
    void OnLButtonDown();
    void OnKeyDown(UINT key);
    UINT OnGetDlgCode();
    void OnKillFocus() { m_popup.Cancel(); }

    void DropDown();

    COLORREF m_color = RGB(255, 0, 0);
    CMyXTColorPopup m_popup;
};

// CVelColorPicker: a colour button that also offers a default. If the user chooses it, GetColor returns CLR_DEFAULT.
class CVelColorPicker : public CComClrBtn {
public:
    void SetDefaultColor(COLORREF color);
};

// DDX_XTColorPicker connects `picker` with the template's control `id`, and copies `color` to or from it. Call it in
// DoDataExchange.
void DDX_XTColorPicker(CDataExchange* exchange, int id, CComClrBtn& picker, COLORREF& color);
