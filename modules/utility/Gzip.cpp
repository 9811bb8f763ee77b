/*
 * Unpacks one gzip stream from memory block by block, and returns the complete result or nothing.
 */
#include "modules/utility/Gzip.h"

#include "platform/core/ScopeExit.h"

#define ZLIB_CONST
#include <zlib.h>

std::optional<std::string> Gunzip(std::string_view packed, std::size_t maxBytes)
{
    // Adding 16 makes zlib expect a gzip header and check its trailer.
    constexpr int gzipWindow = 16 + MAX_WBITS;
    z_stream stream{reinterpret_cast<const Bytef*>(packed.data()), static_cast<uInt>(packed.size())};
    if (inflateInit2(&stream, gzipWindow) != Z_OK)
        return std::nullopt;
    const ScopeExit end([&] { inflateEnd(&stream); });

    std::string bytes;
    for (int state = Z_OK; state != Z_STREAM_END;) {
        Bytef buffer[1 << 16];
        stream.next_out = buffer;
        stream.avail_out = sizeof buffer;
        state = inflate(&stream, Z_NO_FLUSH);
        bytes.append(reinterpret_cast<const char*>(buffer), sizeof buffer - stream.avail_out);
        // Input that ends early gives Z_BUF_ERROR here, so cut-off data ends the loop instead of
        // repeating it.
        if ((state != Z_OK && state != Z_STREAM_END) || bytes.size() > maxBytes)
            return std::nullopt;
    }
    return bytes;
}
