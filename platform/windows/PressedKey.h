// What is known about the key press that is being handled, beside its key code.
#pragma once

#include "platform/core/Types.h"

char GetTypedCharacter();  // the ASCII character that the key types on the user's own keyboard; 0: none
// The digit on a key of the keypad that works as an arrow or the like, because NumLock is off, such as VK_NUMPAD4 for
// VK_LEFT; 0: another key.
UINT GetKeypadDigit();
