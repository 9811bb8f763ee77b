// Short sounds. They play in the background, and a new one stops the one before. Main thread only.
// Without an audio device they are silently dropped.
#pragma once

#include "platform/core/Files.h"
#include "platform/core/Types.h"

// FALSE when there is no such sound, or it is no uncompressed WAV file.
BOOL PlaySound(UINT resourceId);
BOOL PlaySoundFile(const Path& file);
void StopSound();

// The desktop's own sign that something cannot be done.
void Beep();
