#pragma once

#include "ui/html/AnnounceDlg.h"

// Shows a message of the active broker in a dialog. Returns true if the user agrees, or if the broker has no such
// message. Without a text for it, the button of Buttons::Close says 關閉.
bool ShowBrokerMessage(CWnd* parent, int number, UINT titleId, CAnnounceDlg::Buttons buttons, UINT closeTextId = 0);
