#pragma once

#include "ui/style/ColorSet.h"
#include "ui/widgets/TopMostDlg.h"

class IMainFrame;

// A small window that stays above other programs and is not closed with a main frame. It uses the colours of one of the
// frames. If it has a menu, there is a button for it beside the pin in the caption.
class CMiniFloatingDlg : public CTopMostDlg, public IColorSetHost {
public:
    CColorSet* GetColorSet() override;
    CRect GetMenuButtonRect() const;  // in window coordinates

protected:
    bool CreateFloating(UINT templateId, UINT menuId = 0);  // creates the window hidden
    void SetFrame(IMainFrame& frame);
    IMainFrame* GetFrame() const;  // the chosen frame; the first one if that is closed; null when the program ends

    virtual void OnLookChanged() = 0;  // called after a change of colours or fonts

    void OnOK() override {}
    void DrawTitleBarDetail(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnNcLButtonDown(UINT hitTest, CPoint screen);
    void OnSettingsEvent(int kind, const struct VELS_NOTIFY* notice);
    void OnDestroy();

    void SpreadLook();

    UINT m_menuId = 0;
    HWND m_hwndFrame;
};
