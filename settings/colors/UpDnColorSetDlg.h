#pragma once

#include "platform/dialogs/Dialog.h"
#include "ui/colors/ColorPicker.h"

// "漲跌顏色設定": the style's own colours of rising and falling prices, the two exchanged, or the user's. OK saves them
// and tells every frame.
class CUpDnColorSetDlg : public CDialog {
public:
    explicit CUpDnColorSetDlg(CWnd* owner);

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnScheme(UINT id);
    void OnColorChosen();

    int m_scheme;  // an UpDownScheme
    COLORREF m_up = RGB(255, 0, 0);
    COLORREF m_down = RGB(0, 255, 0);
    CComClrBtn m_upButton;
    CComClrBtn m_downButton;
};
