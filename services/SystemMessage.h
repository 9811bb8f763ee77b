#pragma once

#include "platform/core/String.h"

// An order or announcement that the quote servers send to some of their clients.
struct SystemMessage {
    enum Type { ForcedLogout = 1, Relogin, Announcement, ServerGroupChange };

    // Reads a message from its XML. Returns nothing for a damaged text, or for a message to another program or user.
    static std::optional<SystemMessage> Read(std::string_view xml, cstr applicationId, cstr fullUserId);

    int type = 0;
    CString time;  // "yyyymmdd-hhmmss": when the order or announcement was given
    CString text;
    CString serverGroup;  // the group of servers to change to; empty: the default group

    // Only announcements use `language` and the members below.
    CString language, title, source, address;
    int sequence = -1;
    int addresseeKind = 0;
    CString addressee;
};
