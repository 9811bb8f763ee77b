// Messages between the client and its companion program for US stocks: an action's name, a tag that names the sender,
// and parameters as JSON.
#pragma once

#include "platform/core/String.h"

#include <map>
#include <optional>

struct CompanionMessage {
    enum class Sender { Client, Companion };

    // Reads a message; nullopt when `text` is no readable message from `sender`.
    static std::optional<CompanionMessage> Read(Sender sender, cstr text);
    CString ToText(Sender sender) const;

    CString Get(cstr name) const;
    CString ForLog() const;  // lists the parameters without the login key

    CString action;
    std::map<CString, CString> params;
};

namespace Companion {
constexpr const char* KEY = "PELMUS";  // name of the folder in which the companion program is installed
constexpr const char* TOKEN = "token";

// NameOfCompanion and NameOfClient return the names under which the two programs receive messages from each other.
CString NameOfCompanion();
CString NameOfClient(cstr applicationId);

// Entries of "component.ini" in the companion's folder: the path of its program, and the digest of the login key in
// use.
constexpr const char* INI_SECTION = "Component";
constexpr const char* INI_PROGRAM = "FullPath";
constexpr const char* INI_KEY_DIGEST = "TarnNyDKey";
CString DigestOfKey(cstr loginKey);
}  // namespace Companion
