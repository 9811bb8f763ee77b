// Short sounds. They play in the background, and a new sound stops the one before. Main thread only. Without an audio
// device they are silently dropped.
#pragma once

#include "platform/core/Files.h"
#include "platform/core/Types.h"

// Plays a sound from the resources. FALSE when there is no such sound, or when it is not an uncompressed WAV file.
BOOL PlaySound(UINT resourceId);
BOOL PlaySoundFile(const Path& file);
void StopSound();

// Plays the desktop's own signal that something cannot be done.
void Beep();
