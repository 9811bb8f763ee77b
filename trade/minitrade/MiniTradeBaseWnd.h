#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"

class CStockKey;

// Base of the quote pages: a row of buttons above the content. Two of the buttons ask the owner for a larger or smaller
// font.
class CMiniTradeBaseWnd : public CDialog {
public:
    static constexpr UINT ID_FONT_LARGER = 25275, ID_FONT_SMALLER = 25276;

    // called when the page is shown or hidden; a hidden page ends its subscriptions to quotes
    virtual void SetActive(bool isShown) = 0;
    virtual void SetFontSize(int size) = 0;  // applies the font size, and the present colours and fonts

    std::function<void(int steps)> m_onFontStep;

protected:
    // Sets the buttons' tooltips; a tooltip's string has the id of its button.
    void AddTips(std::initializer_list<UINT> buttons);
    void SetTip(UINT button, UINT textId);

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnFont(UINT command) { m_onFontStep(command == ID_FONT_LARGER ? 1 : -1); }

    CToolTipCtrl m_tips;
};
