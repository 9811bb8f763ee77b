/*
 * Packs and unpacks gzip data in memory through zlib. Each function opens a zlib stream, leaves
 * its closing to a ScopeExit, and collects the output in a string.
 */
#include "platform/core/Gzip.h"

#include "platform/core/ScopeExit.h"

#define ZLIB_CONST
#include <zlib.h>

namespace {

// Adding 16 to the window size makes zlib write and expect a gzip header and trailer in place of
// its own.
constexpr int gzipWindow = 16 + MAX_WBITS;

}  // namespace

std::string Gzip(std::string_view bytes)
{
    z_stream stream{reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size())};
    if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, gzipWindow, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    const ScopeExit end([&] { deflateEnd(&stream); });

    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    // deflateBound has made room for the worst case, so one call finishes the stream.
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    return packed;
}

std::optional<std::string> Gzip2A(std::string_view packed, std::size_t maxBytes)
{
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
        // Input that ends early stops here, as inflate returns Z_BUF_ERROR once it can't go on.
        // The limit is checked after each buffer, so `bytes` passes it by 64 KiB at most.
        if ((state != Z_OK && state != Z_STREAM_END) || bytes.size() > maxBytes)
            return std::nullopt;
    }
    return bytes;
}
