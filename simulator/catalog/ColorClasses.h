// The kinds of symbols whose names a user can colour.
#pragma once

#include "simulator/feed/History.h"
#include "simulator/feed/Symbols.h"

int ColorClassOf(const BaseAttr& attr);  // 0: none
TextTable ColorClassRows();
