#pragma once

#include "modules/login/LoginTypes.h"

// ReadCachedLogin and ReadTaggedValues copy the values in the text into `grant`. If the text cannot be read, they
// return false and change nothing.
bool ReadCachedLogin(cstr resultXml, LoginGrant& grant);
bool ReadTaggedValues(cstr taggedValues, LoginGrant& grant);
