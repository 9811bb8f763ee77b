/*
 * Reads two sorts of colour data from the current module: the named tokens of a style, and tables
 * with a row for each number and a colour for each style. Both treat an unknown style as style 0.
 * Nothing is cached, so the colours follow a change of module at the next call.
 */
#include "platform/resources/StyleColors.h"

#include "platform/resources/ResourceModule.h"

#include <array>

namespace {

// Ties each name in a record to the member that receives its colour. Names are compared exactly,
// so a new token needs its line here, spelt as in the record; otherwise its colour is dropped
// without a message.
constexpr std::pair<std::string_view, COLORREF StyleTokens::*> TOKENS[] = {
    {"page", &StyleTokens::page},         {"ground", &StyleTokens::ground},
    {"ink", &StyleTokens::ink},           {"name", &StyleTokens::name},
    {"label", &StyleTokens::label},       {"faint", &StyleTokens::faint},
    {"panel", &StyleTokens::panel},       {"raised", &StyleTokens::raised},
    {"field", &StyleTokens::field},       {"line", &StyleTokens::line},
    {"grid", &StyleTokens::grid},         {"stripe", &StyleTokens::stripe},
    {"accent", &StyleTokens::accent},     {"select", &StyleTokens::select},
    {"flash", &StyleTokens::flash},       {"up", &StyleTokens::up},
    {"down", &StyleTokens::down},         {"rise", &StyleTokens::rise},
    {"fall", &StyleTokens::fall},         {"sell", &StyleTokens::sell},
    {"limitup", &StyleTokens::limitUp},   {"limitdown", &StyleTokens::limitDown},
    {"limitink", &StyleTokens::limitInk}, {"negative", &StyleTokens::negative},
    {"nodata", &StyleTokens::noData},     {"volume", &StyleTokens::volume},
    {"state", &StyleTokens::state},       {"slip", &StyleTokens::slip},
    {"stale", &StyleTokens::stale},       {"water", &StyleTokens::water},
};

struct TableRow {
    int number = 0;
    std::array<COLORREF, colorStyleCount> colors{};
};

// Keeps the index into TableRow::colors in range: -1 and colorStyleCount both give 0.
int ValidStyle(int style)
{
    return style >= 0 && style < colorStyleCount ? style : 0;
}

StyleTokens ReadTokens(CRecordReader& reader)
{
    StyleTokens tokens{};
    for (int count = reader.Number(); count > 0; --count) {
        const std::string_view name = reader.Bytes();
        // Read even when the name turns out to be unknown, so that the next pair starts at the
        // right place.
        const COLORREF color = reader.Number();
        for (const auto& [tokenName, member] : TOKENS) {
            if (tokenName == name)
                tokens.*member = color;
        }
    }
    return tokens;
}

// Black on white: enough to read the message that the module is missing or damaged.
StyleTokens TokensWithoutModule()
{
    StyleTokens tokens{};
    tokens.page = tokens.ground = tokens.panel = tokens.raised = tokens.field = RGB(255, 255, 255);
    return tokens;
}

TableRow ReadRow(CRecordReader& reader)
{
    // A row is its number followed by exactly colorStyleCount colours. If that count and the
    // resource file disagree, every row after the first is read from the wrong place.
    TableRow row{reader.Number()};
    for (COLORREF& color : row.colors)
        color = reader.Number();
    return row;
}

}  // namespace

StyleTokens LoadStyleTokens(int style)
{
    // The fallback serves only when the whole record is missing. A token missing from an existing
    // record keeps its initial value from ReadTokens.
    return ReadResource(ResourceKind::Tokens, ValidStyle(style), ReadTokens).value_or(TokensWithoutModule());
}

std::optional<COLORREF> LoadTableColor(ColorTable table, int number, int style)
{
    // A missing table becomes an empty text, whose count reads as 0, so the loop has no rows and
    // the result no value.
    CRecordReader reader(CurrentResourceModule().Find(ResourceKind::ColorTable, static_cast<UINT>(table)).value_or(""));
    for (const TableRow& row : reader.List(ReadRow)) {
        // The first row with the number wins.
        if (row.number == number)
            return row.colors[ValidStyle(style)];
    }
    return std::nullopt;
}
