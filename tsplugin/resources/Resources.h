// Resources of the library: texts by number, the layout of the broker's trade windows, its logo.
#pragma once

#include "platform/core/String.h"

namespace Ts {

enum class Text {
    BrokerName = 2000,
    BrokerCode = 2001,
    Text2002 = 2002,
    LoginScheme = 2003,
    BadStatus = 4000,
    NetworkError = 4001,
    NotXml = 4002,
    UnexpectedXml = 4003,
    CannotEncipher = 4005,
    CannotUnpack = 4006,
    CannotDecipher = 4007,
};

// Returns the text in Big5, with `number` in place of "%d".
CString LoadText(Text text, int number = 0);

// Returns an XML text in Big5: 0 the trade windows, 1 their colours, 2 the trade book, 3 the view sets. Null for any
// other index.
const char* LoadResourceXml(unsigned index);

std::string_view LoadLogo();

}  // namespace Ts
