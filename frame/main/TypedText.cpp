/*
 * Sorts a typed text by its length and first characters, and reads link commands made of pieces
 * between commas. Both functions work on their arguments alone and keep no state.
 */
#include "frame/main/TypedText.h"

#include "platform/core/Encoding.h"

#include <algorithm>

namespace {

bool IsDigit(char letter)
{
    return letter >= '0' && letter <= '9';
}

}  // namespace

TypedText ClassifyTypedText(cstr typed, int keyboardType)
{
    using enum TypedText::Kind;
    const CString text = Trimmed(WithHalfWidth(typed));
    // Four digits, as in "2330", already mean a symbol.
    if (!text.empty() && text.size() <= 3 && std::ranges::all_of(text, IsDigit))
        return {PageNumber, text};
    if (text.size() >= 3 && text[0] == '.')
        // a "." before a digit belongs to the code, as in ".2330"
        return {Symbol, IsDigit(text[1]) ? text : text.Mid(1)};
    if (text.size() >= 2 && text[0] == (keyboardType == 0 ? '*' : '/'))
        return {text.size() == 2 ? WorkspaceCommand : PaneCommand, text};
    return {Symbol, text};
}

std::optional<LinkCommand> ParseLinkCommand(cstr arguments)
{
    // the words for what a link opens, in the order of LinkCommand::Kind
    constexpr std::string_view words[] = {"tick", "k", "baseinfo", "industry"};
    const std::vector<CString> pieces = Split(arguments, ',', EmptyParts::Skip);
    // Fewer than three pieces count as an unknown word. Empty pieces are skipped, so "x,,K,2330"
    // still gives Technical for 2330.
    const auto word =
        pieces.size() < 3 ? std::end(words) : std::ranges::find(words, std::string_view(ToLower(pieces[1])));
    if (word == std::end(words))
        return std::nullopt;
    return LinkCommand{static_cast<LinkCommand::Kind>(word - std::begin(words)), pieces[2]};
}
