// Encrypted files with a user's further login IDs. They can be read only with the key of this installation.
#pragma once

#include "platform/core/Files.h"

// Returns a digest of the text that can be used in a file name.
CString TradeHashText(cstr text);

// Returns nothing if there is no file. A damaged file is moved aside and reported. If only an unencrypted file of an
// older version exists, it is read and replaced by an encrypted one.
std::optional<CString> ReadSecretFile(const Path& file, const Path& plainFolder, cstr plainName);

// False, after reporting it, if the file cannot be written. The old file then stays.
bool WriteSecretFile(const Path& file, cstr text);
