#pragma once

#include "modules/login/LoginTypes.h"

// Both functions replace values in `grant` by those in the text. False, and nothing is changed, when the text cannot be
// read.
bool ReadCachedLogin(cstr resultXml, LoginGrant& grant);
bool ReadTaggedValues(cstr taggedValues, LoginGrant& grant);
