// The kinds of symbols whose names a user can colour.
#pragma once

#include "protocol/feed/History.h"
#include "protocol/feed/Symbols.h"

int ColorClassOf(const BaseAttr& attr);  // 0: the symbol belongs to no class
TextTable ColorClassRows();
