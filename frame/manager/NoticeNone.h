#pragma once

#include "platform/dialogs/Dialog.h"

// Opens the page with announcements. "@TSID" in `address` stands for the broker.
void OpenAnnouncements(cstr address);

// Says "無新的系統通告" to a user who has asked for announcements, with a link to their page.
class CNoticeNone : public CDialog {
public:
    CNoticeNone(cstr address, CWnd* owner);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLinkClicked();

    const CString m_address;
};
