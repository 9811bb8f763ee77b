#pragma once

#include "platform/notices/PopupControl.h"

// Notices in the corner of the desktop, one above the other.
class CNoticeStack : public CWnd {
public:
    struct Notice {
        CString title;
        CString text;
        CString link;  // with it the notice stays until it is closed
        UINT linkCommand = 0;
    };

    // The parent gets the commands of links.
    void Create(CWnd& parent) { CreateMessageWindow(&parent); }

    void Show(const Notice& notice);
    void CloseThoseWithCommand(UINT command);
    void CloseAll() { m_shown.clear(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Shown {
        std::unique_ptr<CXTPPopupControl> popup;
        UINT linkCommand;
    };

    void OnPopupNotify(WPARAM code, LPARAM subject);
    void Restack();

    std::vector<Shown> m_shown;  // lowest first
};
