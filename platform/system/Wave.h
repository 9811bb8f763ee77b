#pragma once

#include <optional>
#include <string_view>

// Wave: the samples of an uncompressed WAV file.
struct Wave {
    int channels = 0;
    int samplesPerSecond = 0;
    int bitsPerSample = 0;     // 8, 16 or 32
    std::string_view samples;  // the sound itself, a part of the file's bytes
};

std::optional<Wave> ParseWave(std::string_view file);
