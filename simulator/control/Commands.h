#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Json {
class Value;
}

struct CommandAnswer {
    bool isOk = true;
    std::string text;

    static CommandAnswer Ok(std::string text = {}) { return {true, std::move(text)}; }
    static CommandAnswer Error(std::string text) { return {false, std::move(text)}; }
};

// The words after a command's name.
class CCommandArguments {
public:
    explicit CCommandArguments(std::string_view text);

    int Count() const { return static_cast<int>(m_words.size()); }
    std::string Word(int index) const;  // the word at `index`; empty when there are fewer words
    std::string Rest(int index) const;  // the text from the word at `index` to the end, as it was typed
    std::optional<int> Integer(int index, int least, int most) const;
    std::optional<double> Number(int index, double least, double most) const;

private:
    std::string_view m_text;
    std::vector<std::string_view> m_words;
};

// The commands by which a tester steers the embedded services.
class CCommands {
public:
    using Handler = std::function<CommandAnswer(const CCommandArguments&)>;
    using StateWriter = std::function<void(Json::Value& state)>;

    CCommands();

    // Adds a command. Its name has one or two words: "pause", "delay login", "line off". Several services may take the
    // same name; all are called, until one returns an error.
    void Add(const std::string& name, Handler handler);

    // Adds a command that takes no arguments.
    void AddPlain(const std::string& name, std::function<CommandAnswer()> handler);

    // Adds a service's part to the answer of the command "state", which is a JSON object.
    void AddState(StateWriter writer);

    // Runs a command. Returns "ok ..." or "error ...".
    std::string Run(std::string_view line) const;

private:
    CommandAnswer Dispatch(std::string_view line) const;
    CommandAnswer State() const;

    std::multimap<std::string, Handler> m_handlers;
    std::vector<StateWriter> m_stateWriters;
};

// Writes JSON without line breaks, since an answer is one line.
std::string ToJsonLine(const Json::Value& value);
