#pragma once

#include "platform/core/Files.h"

// Writes a file as WriteFileAtomically does, with the bytes of `source` from `start` on. The folder must exist.
bool CopyFileAtomically(const Path& source, std::size_t start, const Path& file);
