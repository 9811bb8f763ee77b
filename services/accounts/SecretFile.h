// The files that name a user's further IDs. Only this installation's key opens them.
#pragma once

#include "platform/core/Files.h"

// A digest of the text, fit for a file name.
CString TradeHashText(cstr text);

// Nothing when there is no file, and when it is damaged: then it is kept aside and reported.
// Without the file, a plain one of an older version is taken over and removed.
std::optional<CString> ReadSecretFile(const Path& file, const Path& plainFolder, cstr plainName);

// A failure is reported, and leaves the file as it was.
bool WriteSecretFile(const Path& file, cstr text);
