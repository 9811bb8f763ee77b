// The kinds of symbols whose names a user can colour.
#pragma once

#include "protocol/feed/History.h"
#include "protocol/feed/Symbols.h"

int ColorClassOf(const BaseAttr& attr);  // returns the number of the symbol's class; 0: it belongs to none
TextTable ColorClassRows();
