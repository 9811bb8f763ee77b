#pragma once

#include "platform/core/Guarded.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

// CEmbeddedSettings: the lines "key = value" of embedded.ini. Each service reads its own keys once, at its start. If a
// value is invalid, the service gets the default, and the log a message.
class CEmbeddedSettings {
public:
    // Adds lines "key = value". A later line replaces an earlier one with the same key. Lines that begin with "#" or
    // ";" are comments.
    void AddLines(std::string_view text);

    std::string Text(const std::string& key, const std::string& byDefault);
    double Number(const std::string& key, double byDefault, double least, double most);
    int Integer(const std::string& key, int byDefault, int least, int most);
    std::vector<std::string> All(const std::string& key);  // the values of all lines with this key

    // Adds a complaint, on any thread.
    void Complain(std::string_view complaint)
    {
        m_complaints.With([&](auto& complaints) { complaints.emplace_back(complaint); });
    }

    // Complaints about broken lines, bad values, and keys that no service has read. They never quote a value.
    std::vector<std::string> Complaints() const;

private:
    struct Line {
        std::string key;
        std::string value;
    };

    std::vector<Line> m_lines;
    std::set<std::string> m_keysRead;
    Guarded<std::vector<std::string>> m_complaints;
};
