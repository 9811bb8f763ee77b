#include "simulator/settings/EmbeddedSettings.h"

#include "platform/core/String.h"

#include <algorithm>

namespace {

template <class Number>
Number ReadNumber(CEmbeddedSettings& settings, const std::string& key, Number byDefault, Number least, Number most)
{
    const std::vector<std::string> values = settings.All(key);
    if (values.empty())
        return byDefault;
    const std::optional<Number> number = ParseNumber<Number>(values.back());
    if (number && least <= *number && *number <= most)
        return *number;
    settings.Complain(fmt::format("{} must be a number from {} to {}; taking {}", key, least, most, byDefault));
    return byDefault;
}

}  // namespace

void CEmbeddedSettings::AddLines(std::string_view text)
{
    constexpr std::string_view BYTE_ORDER_MARK = "\xEF\xBB\xBF";
    if (text.starts_with(BYTE_ORDER_MARK))
        text.remove_prefix(BYTE_ORDER_MARK.size());

    int number = 0;
    for (CString& line : Split(text, '\n')) {
        ++number;
        if (line.Trim().empty() || line[0] == '#' || line[0] == ';')
            continue;
        if (const int equals = line.Find('='); equals > 0)
            m_lines.push_back({Trimmed(line.Left(equals)), Trimmed(line.Mid(equals + 1))});
        else
            Complain(fmt::format("line {} is not of the form key = value", number));
    }
}

std::string CEmbeddedSettings::Text(const std::string& key, const std::string& byDefault)
{
    const std::vector<std::string> values = All(key);
    return values.empty() ? byDefault : values.back();
}

double CEmbeddedSettings::Number(const std::string& key, double byDefault, double least, double most)
{
    return ReadNumber(*this, key, byDefault, least, most);
}

int CEmbeddedSettings::Integer(const std::string& key, int byDefault, int least, int most)
{
    return ReadNumber(*this, key, byDefault, least, most);
}

std::vector<std::string> CEmbeddedSettings::All(const std::string& key)
{
    m_keysRead.insert(ToLower(key));
    std::vector<std::string> values;
    for (const Line& line : m_lines) {
        if (EqualsNoCase(line.key, key))
            values.push_back(line.value);
    }
    return values;
}

std::vector<std::string> CEmbeddedSettings::Complaints() const
{
    std::vector<std::string> complaints = m_complaints.Get();
    for (const Line& line : m_lines) {
        if (!m_keysRead.contains(ToLower(line.key)))
            complaints.push_back("unknown key " + CString(line.key).Left(40));
    }
    return complaints;
}
