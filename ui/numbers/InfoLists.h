#pragma once

#include "platform/core/String.h"

// Names for the tables of economic figures, commodities, foreign futures and raw materials.

// The code of the table's first entry; empty if there is none.
CString GetDefaultInfoName(int table);

// The name of an entry; empty if the table has no such code.
CString GetInfoItemName(cstr code, int table);
