#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"

class CStockKey;

// A quote page: a row of buttons above its content. Two of them ask for another font, which is the owner's to give.
class CMiniTradeBaseWnd : public CDialog {
public:
    static constexpr UINT ID_FONT_LARGER = 25275, ID_FONT_SMALLER = 25276;

    virtual void SetActive(bool isShown) = 0;  // a page that nobody sees follows no quotes
    virtual void SetFontSize(int size) = 0;    // call after a change of colours or faces, too

    std::function<void(int steps)> m_onFontStep;

protected:
    void AddTips(std::initializer_list<UINT> buttons);  // a button's tip is the string of its own number
    void SetTip(UINT button, UINT textId);

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnFont(UINT command) { m_onFontStep(command == ID_FONT_LARGER ? 1 : -1); }

    CToolTipCtrl m_tips;
};
