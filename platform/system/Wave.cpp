#include "platform/system/Wave.h"

#include <cstdint>

namespace {

constexpr std::size_t FILE_HEAD_BYTES = 12, CHUNK_HEAD_BYTES = 8, FORMAT_BYTES = 16;
constexpr std::uint32_t UNCOMPRESSED = 1;

std::uint32_t LittleEndian(std::string_view bytes, std::size_t offset, std::size_t length)
{
    std::uint32_t number = 0;
    for (std::size_t i = length; i-- > 0;)
        number = number << 8 | static_cast<unsigned char>(bytes[offset + i]);
    return number;
}

// The content of the chunk `name`, cut where the file ends; empty when there is no such chunk.
std::string_view FindChunk(std::string_view chunks, std::string_view name)
{
    while (chunks.size() >= CHUNK_HEAD_BYTES) {
        const std::size_t length = LittleEndian(chunks, 4, 4);
        if (chunks.starts_with(name))
            return chunks.substr(CHUNK_HEAD_BYTES, length);
        chunks.remove_prefix(std::min(CHUNK_HEAD_BYTES + length + length % 2, chunks.size()));
    }
    return {};
}

}  // namespace

std::optional<Wave> ParseWave(std::string_view file)
{
    if (file.size() < FILE_HEAD_BYTES || !file.starts_with("RIFF") || file.substr(8, 4) != "WAVE")
        return std::nullopt;
    const std::string_view chunks = file.substr(FILE_HEAD_BYTES);
    const std::string_view format = FindChunk(chunks, "fmt ");
    if (format.size() < FORMAT_BYTES || LittleEndian(format, 0, 2) != UNCOMPRESSED)
        return std::nullopt;

    const Wave wave{.channels = static_cast<int>(LittleEndian(format, 2, 2)),
                    .samplesPerSecond = static_cast<int>(LittleEndian(format, 4, 4)),
                    .bitsPerSample = static_cast<int>(LittleEndian(format, 14, 2)),
                    .samples = FindChunk(chunks, "data")};
    const bool hasKnownDepth = wave.bitsPerSample == 8 || wave.bitsPerSample == 16 || wave.bitsPerSample == 32;
    if (!hasKnownDepth || wave.channels < 1 || wave.samplesPerSecond < 1 || wave.samples.empty())
        return std::nullopt;
    return wave;
}
