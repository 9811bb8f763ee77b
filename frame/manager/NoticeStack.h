#pragma once

#include "platform/notices/PopupControl.h"

#include <functional>

// The program's own notices in the corner of the desktop.
class CNoticeStack : public CWnd {
public:
    struct Link {
        CString caption;
        std::function<void()> follow;
    };

    struct Notice {
        CString title;  // the heading of the notice; empty: the program's title
        CString text;
        std::vector<Link> links;  // links below the text; a notice that has any stays until it is closed
        // what the notice is about: a newer notice with the same number replaces it; 0: it is never replaced
        int subject = 0;
        bool mustBeSeen = false;            // stays until it is closed, and no other popup takes its place
        std::function<void()> onClicked{};  // called for any click on the notice, also on its cross
    };

    void Create(CWnd& parent) { CreateMessageWindow(&parent); }

    void Show(const Notice& notice);
    void CloseThoseAbout(int subject);
    CString GetTextAbout(int subject) const;  // returns the text of the open notice; empty: there is none
    void CloseAll() { m_shown.clear(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Shown {
        std::unique_ptr<CXTPPopupControl> popup;
        Notice notice;
    };

    void OnPopupNotify(WPARAM code, LPARAM subject);

    std::vector<Shown> m_shown;  // oldest first
};
