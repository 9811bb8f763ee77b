#pragma once

#include "platform/core/Files.h"

#include <memory>

namespace spdlog {
class logger;
}

namespace Ts {

// Masks every field that holds a key, a password, a token or a signature: "u3=abc&p0=1" becomes "u3=****&p0=1".
CString MaskTradeText(std::string_view text);

// A form as a person can read it, without its secrets.
CString FormForLog(std::string_view form);

// A log file. It takes Big5 texts, masks the secrets in every line, and never makes a request fail.
class CLogChannel {
public:
    CLogChannel(const Path& folder, std::string_view name);

    void Write(bool isFailure, std::string_view line) const;

private:
    std::shared_ptr<spdlog::logger> m_logger;  // writes the log file; null: the file cannot be written
};

struct Logs {
    CLogChannel transport, trade;
};

}  // namespace Ts
