#include "panes/tick/TickCodes.h"

#include "app/settings/SysParam.h"

bool HasPadKeys()
{
    return GetSysParam().KeyBoardType == 1;
}

// Returns the number in a typed code. Codes begin with "/" or "*", depending on the keyboard type, but that of the
// related futures always with "*".
int NumberOfTickCode(cstr text)
{
    const int number = text.empty() ? 0 : ParseNumber<int>(text.substr(1)).value_or(0);
    const char prefix = HasPadKeys() && number != TickCode::RelatedFutures ? '/' : '*';
    return text == prefix + std::to_string(number) ? number : 0;
}
