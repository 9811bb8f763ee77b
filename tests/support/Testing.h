// Every test file includes this header.
#pragma once

#include "tests/support/folder/FreshDataFolder.h"

#include <doctest/doctest.h>
#include <ostream>
