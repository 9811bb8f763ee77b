/*
 * Signs a page ticket with HMAC-SHA256 under the user's web key and checks its age.
 */
#include "protocol/envelope/PageTicket.h"

#include <fmt/ranges.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <stdexcept>

namespace Ts {

CString PageTicket::Sign(std::string_view webKey) const
{
    // The line breaks keep neighbouring fields apart: "ab", "c" and "a", "bc" sign differently.
    const std::string text = fmt::format("{}\n{}\n{}\n{}\n{}", user, mainUser, service, time, item);
    std::array<unsigned char, 32> digest;
    if (!HMAC(EVP_sha256(), webKey.data(), static_cast<int>(webKey.size()),
              reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest.data(), nullptr))
        throw std::runtime_error("the address cannot be signed");
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

bool PageTicket::IsCurrent(std::int64_t now) const
{
    // The distance counts both ways, so a time up to 60 seconds ahead of `now` also passes.
    return std::abs(now - ToInt64(time)) <= lifetimeSecs;
}

}  // namespace Ts
