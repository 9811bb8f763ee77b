#pragma once

#include "ui/style/ColorSet.h"
#include "ui/widgets/TopMostDlg.h"

class IMainFrame;

// A small window that stays above other programs and outlives the main frames. It has the colours of one of them. With
// a menu, its caption has a menu button beside the pin.
class CMiniFloatingDlg : public CTopMostDlg, public IColorSetHost {
public:
    CColorSet* GetColorSet() override;
    CRect GetMenuButtonRect() const;  // in window coordinates

protected:
    bool CreateFloating(UINT templateId, UINT menuId = 0);  // creates the window hidden
    void SetFrame(IMainFrame& frame);
    IMainFrame* GetFrame() const;  // the first frame when the chosen one has gone; null at the program's end

    virtual void OnLookChanged() = 0;  // colours or fonts have changed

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
