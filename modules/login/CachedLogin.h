#pragma once

#include "modules/login/LoginTypes.h"

// These functions put the values that they read over those of the grant. False: the text can't be read, and nothing has
// changed.
bool ReadCachedLogin(cstr resultXml, LoginGrant& grant);
bool ReadTaggedValues(cstr taggedValues, LoginGrant& grant);
