// Messages between the client and its companion program for US stocks: an action's name, a tag that names the sender,
// and parameters as JSON.
#pragma once

#include "platform/core/String.h"

#include <map>
#include <optional>

struct CompanionMessage {
    enum class Sender { Client, Companion };

    // Nothing for a text of the other side, and for one that cannot be read.
    static std::optional<CompanionMessage> Read(Sender sender, cstr text);
    CString ToText(Sender sender) const;

    CString Get(cstr name) const;
    CString ForLog() const;  // without the key of the login

    CString action;
    std::map<CString, CString> params;
};

namespace Companion {
constexpr const char* KEY = "PELMUS";  // of the component
constexpr const char* TOKEN = "token";

// Texts for the one that runs for this data folder
CString NameOfCompanion();
CString NameOfClient(cstr applicationId);

// In its "component.ini": where it lies, and the digest of the key with which it is logged in
constexpr const char* INI_SECTION = "Component";
constexpr const char* INI_PROGRAM = "FullPath";
constexpr const char* INI_KEY_DIGEST = "TarnNyDKey";
CString DigestOfKey(cstr loginKey);
}  // namespace Companion
