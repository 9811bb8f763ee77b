#pragma once

#include "panekit/framework/PaneWnd.h"

class CMarquee;

// The base of panes that show either a ticker or something else below a title line. It runs the ticker only while it
// can be seen, and has the context menu with the commands for title and speed.
class CTickerPaneWnd : public CPaneWnd {
public:
    void SetTabActive(BOOL) override { ApplyDisplay(); }
    void OnViewVisible(BOOL shown) override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    struct Commands {
        UINT menu;
        UINT showTitle;
        UINT fast;  // the command for the fast speed; those for medium and slow have the next two numbers
    };

    struct TickerParts {
        CMarquee& ticker;
        bool isShown;
        int& speed;
        bool& showTitle;
    };

    explicit CTickerPaneWnd(Commands commands)
        : m_commands(commands)
    {
    }

    virtual TickerParts GetTickerParts() = 0;
    virtual CString GetHeaderText() const = 0;
    virtual void LayoutChildren() = 0;  // places all child windows except the ticker

    void ApplyDisplay();   // shows what the user's settings ask for: the ticker or, for example, a table
    void CommitDisplay();  // calls ApplyDisplay, and marks the page as changed
    bool IsInView() const { return IsVisibleTab() && m_isPageShown; }
    CRect GetBodyRect();  // the room below the title line
    static void Place(CWnd& child, bool isShown, const CRect& rect);

    void PaintBackground(CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);

private:
    const Commands m_commands;
    bool m_isPageShown = true;
};
