#pragma once

#include "pages/config/PlayLists.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Wnd.h"

class CMainFrame;

// CAutoPlayer opens the pages of a play list one after the other, again and again, until the user presses a key or the
// right mouse button, or something else opens a page.
class CAutoPlayer : public CWnd {
public:
    explicit CAutoPlayer(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    void Start(const CPlayList& list);
    void Stop();
    bool IsPlaying() const { return !m_items.empty(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnAutoPlay();
    void OnTimer();
    bool OnInput(const MSG& message);

    void OpenNext();

    CMainFrame& m_frame;
    std::vector<CPlayItem> m_items;
    size_t m_next = 0;
    int m_ticksLeft = 0;
    int m_workspace = 0;
    std::optional<CMessageHook> m_inputHook;
};
