#pragma once

#include "platform/dialogs/Dialog.h"

// OpenAnnouncements: the address may ask for the broker, by "@TSID".
void OpenAnnouncements(cstr address);

// "無新的系統通告": the answer to a user who asks for announcements, with the way to their page.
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
