#include "simulator/control/Commands.h"

#include "platform/core/String.h"

#include <json/json.h>

namespace {

template <class Number>
std::optional<Number> NumberWithin(std::string_view word, Number least, Number most)
{
    const std::optional<Number> number = ParseNumber<Number>(word);
    return number && least <= *number && *number <= most ? number : std::nullopt;
}

}  // namespace

CCommandArguments::CCommandArguments(std::string_view text)
    : m_text(text.substr(0, text.find_last_not_of(CString::BLANKS) + 1))
{
    for (std::size_t start = m_text.find_first_not_of(CString::BLANKS); start != m_text.npos;) {
        const std::size_t end = m_text.find_first_of(CString::BLANKS, start);
        m_words.push_back(m_text.substr(start, end - start));
        start = m_text.find_first_not_of(CString::BLANKS, end);
    }
}

std::string CCommandArguments::Word(int index) const
{
    return index < Count() ? std::string(m_words[index]) : std::string();
}

std::string CCommandArguments::Rest(int index) const
{
    return index < Count() ? std::string(m_text.substr(m_words[index].data() - m_text.data())) : std::string();
}

std::optional<int> CCommandArguments::Integer(int index, int least, int most) const
{
    return NumberWithin(Word(index), least, most);
}

std::optional<double> CCommandArguments::Number(int index, double least, double most) const
{
    return NumberWithin(Word(index), least, most);
}

CCommands::CCommands()
{
    AddPlain("state", [this] { return State(); });
}

void CCommands::Add(const std::string& name, Handler handler)
{
    m_handlers.emplace(name, std::move(handler));
}

void CCommands::AddPlain(const std::string& name, std::function<CommandAnswer()> handler)
{
    Add(name, [name, handler](const CCommandArguments& arguments) {
        return arguments.Count() == 0 ? handler() : CommandAnswer::Error("usage: " + name);
    });
}

void CCommands::AddState(StateWriter writer)
{
    m_stateWriters.push_back(std::move(writer));
}

std::string CCommands::Run(std::string_view line) const
{
    const CommandAnswer answer = Dispatch(line);
    return (answer.isOk ? "ok" : "error") + (answer.text.empty() ? "" : " " + answer.text);
}

CommandAnswer CCommands::Dispatch(std::string_view line) const
{
    const CCommandArguments words(line);
    const std::string longName = words.Word(0) + " " + words.Word(1);
    const bool isLong = m_handlers.contains(longName);
    const auto [first, end] = m_handlers.equal_range(isLong ? longName : words.Word(0));
    const std::string arguments = words.Rest(isLong ? 2 : 1);

    CommandAnswer answer = CommandAnswer::Error("unknown command");
    for (auto entry = first; entry != end; ++entry) {
        answer = entry->second(CCommandArguments(arguments));
        if (!answer.isOk)
            break;
    }
    return answer;
}

CommandAnswer CCommands::State() const
{
    Json::Value state(Json::objectValue);
    for (const StateWriter& write : m_stateWriters)
        write(state);
    return CommandAnswer::Ok(ToJsonLine(state));
}

std::string ToJsonLine(const Json::Value& value)
{
    Json::StreamWriterBuilder writer;
    writer["indentation"] = "";
    writer["emitUTF8"] = true;
    writer["precision"] = 15;
    return Json::writeString(writer, value);
}
