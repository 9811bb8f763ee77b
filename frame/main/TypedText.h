// Finds out what the user means by a text in the symbol box or on the command line: a symbol, a page number or a
// command.
#pragma once

#include "platform/core/String.h"

struct TypedText {
    enum class Kind {
        Symbol,
        PageNumber,  // one to three digits; they mean a symbol when no page has that number
        // a command for the active pane, such as "*21": the sign "*" or "/" and at least two characters
        PaneCommand,
        WorkspaceCommand,  // the number of a work-space, such as "*1": the sign "*" or "/" and one character
    };

    Kind kind = Kind::Symbol;
    CString text;

    bool operator==(const TypedText&) const = default;
};

// Tells whether the user has typed a page number, a command or a symbol. The command sign is "*" for keyboard type 0,
// else "/". A leading "." forces a symbol.
TypedText ClassifyTypedText(cstr typed, int keyboardType);

struct LinkCommand {
    enum class Kind { Trend, Technical, BaseInfo, Industry };

    Kind kind = Kind::Trend;
    CString symbol;

    bool operator==(const LinkCommand&) const = default;
};

// Reads the symbol, and what to show of it, from a text like "anything,tick,2330".
std::optional<LinkCommand> ParseLinkCommand(cstr arguments);
