// What every test includes.
#pragma once

#include "tests/support/folder/FreshDataFolder.h"

#include <doctest/doctest.h>
#include <ostream>
