#pragma once

#include "panes/tick/TickPaneWnd.h"

// The quote panel of a call or a put below an option table: a tick pane whose settings belong to no page, and whose
// symbol only the table changes.
class CContractQuotePaneWnd : public CTickPaneWnd {
public:
    void Create(CWnd* parent, UINT id);
    void SetFontSettings(const CFontSize& font);
    void ShowContract(cstr symbol);  // an empty `symbol` clears the panel and ends its subscription

    IPageView* GetPageViewWnd() const override { return nullptr; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);

    bool IsTitle(const CWnd* child) const;
};

using CCallQuotePaneWnd = CContractQuotePaneWnd;
using CPutQuotePaneWnd = CContractQuotePaneWnd;
