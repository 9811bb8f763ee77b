#pragma once

#include "platform/windows/CmdTarget.h"

class CPageViewWnd;

// The commands for a page set as a whole: lock it, switch the cross line, reset all fonts, and restore a built-in page.
class CPageOptions : public CCmdTarget {
public:
    explicit CPageOptions(CPageViewWnd& view)
        : m_view(view)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Commands
    void OnLock();
    void OnCrossLine();
    void OnDefaultFonts();
    void OnResetSystemPage();
    void OnUpdateCommand(CCmdUI* item);

    CPageViewWnd& m_view;
};
