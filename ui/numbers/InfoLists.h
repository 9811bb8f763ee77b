#pragma once

#include "platform/core/String.h"

// For the information tables of economic figures, commodities, foreign futures and raw materials.

// The code of the first entry; empty when there is none.
CString GetDefaultInfoName(int table);

// Empty for a code that the table does not have.
CString GetInfoItemName(cstr code, int table);
