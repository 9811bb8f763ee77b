#pragma once

#include "modules/login/LoginTypes.h"

// Both lay what they read over the grant. False for a text that cannot be read: then nothing is changed.
bool ReadCachedLogin(cstr resultXml, LoginGrant& grant);
bool ReadTaggedValues(cstr taggedValues, LoginGrant& grant);
