// Encrypted files with a user's further login IDs. They can be read only with the key of this installation.
#pragma once

#include "platform/core/Files.h"

// Returns a digest of the text that can be used in a file name.
CString TradeHashText(cstr text);

// Reads an encrypted file. Returns nothing if there is none. A damaged file is moved aside and reported. If only an
// unencrypted file of an older version exists, it is read and replaced by an encrypted one.
std::optional<CString> ReadSecretFile(const Path& file, const Path& plainFolder, cstr plainName);

// Writes the text into an encrypted file. If that fails, reports it and returns false; the old file then stays.
bool WriteSecretFile(const Path& file, cstr text);
