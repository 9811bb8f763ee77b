/*
 * Turns list IDs into text and back, in a short form with type and ID and a long one that adds
 * name and symbols. The long form escapes each part, joins them with "|" and leaves the first to
 * the short form. Setting a new ID clears the name and symbols, so they must be set after it.
 */
#include "modules/lists/ListID.h"

#include "modules/lists/SymbolListMgr.h"

#include <algorithm>

namespace {

constexpr struct {
    ListType type;
    int groupClass;
} groupTypes[] = {
    {ListType::Group, GroupClass::Sectors},
    {ListType::Special, GroupClass::SpecialLists},
    {ListType::Group101, GroupClass::Further101},
    {ListType::Group105, GroupClass::Further105},
};

// Tells whether `id` starts with the type's number and a comma. Group IDs contain a comma themselves, so only two
// commas mean that there is a type.
bool CarriesType(ListType type, cstr id)
{
    // For a group, "2,CAT,GRP" carries a type but "2,GRP" doesn't. An ID of type Symbols is itself
    // a list with commas, so a number in front stays part of it.
    if (!id.starts_with(fmt::format("{},", static_cast<int>(type))))
        return false;
    if (GroupClassOf(type) != 0)
        return std::ranges::count(id, ',') >= 2;
    return type != ListType::Symbols;
}

CString Escaped(cstr text)
{
    CString escaped;
    for (const unsigned char letter : text) {
        // The "%" must be escaped too, or a name with "%41" would come back as "A". The letter is
        // unsigned because bytes of UTF-8 text could otherwise be negative and count as control
        // characters.
        if (letter == '%' || letter == '|' || letter < ' ')
            escaped += fmt::format("%{:02X}", letter);
        else
            escaped += static_cast<char>(letter);
    }
    return escaped;
}

CString Unescaped(cstr text)
{
    CString plain;
    for (std::size_t at = 0; at < text.size(); ++at) {
        const char* const digits = text.data() + at + 1;
        unsigned char code = 0;
        // Both digits must be read, so "%4" at the end or "%zz" stays as it is.
        if (text[at] == '%' && at + 2 < text.size()
            && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            plain += static_cast<char>(code);
            at += 2;
        } else {
            plain += text[at];
        }
    }
    return plain;
}

}  // namespace

int GroupClassOf(ListType type)
{
    for (const auto& row : groupTypes) {
        if (row.type == type)
            return row.groupClass;
    }
    return 0;
}

void CListID::SetData(ListType type, cstr id)
{
    m_id = CarriesType(type, id) ? Trimmed(id.Mid(id.Find(',') + 1)) : id;
    m_type = type;
    SetNameAndList("", "");
}

void CListID::SetNameAndList(cstr name, cstr symbols)
{
    m_name = name;
    m_symbols = symbols;
}

void CListID::SetNameAndList(const CVELSymbolListMgr& lists)
{
    // If the list is not found and is no group, the name and symbols stay unchanged.
    if (const CSymbolList* list = lists.FindList(m_id, m_type))
        SetNameAndList(list->name, Join(list->entries, ","));
    else if (IsGroup())
        SetNameAndList(lists.GetGroupName(GroupClassOf(m_type), m_id).value_or(""), "");
}

CString CListID::ToString() const
{
    return fmt::format("{},{}", static_cast<int>(m_type), m_id);
}

bool CListID::FromString(cstr text)
{
    constexpr std::size_t mostBytes = 100'000;  // room for 10,000 symbols
    if (text.size() > mostBytes)
        return false;
    const std::size_t comma = std::min(text.find(','), text.size());
    const std::optional<int> type = ParseNumber<int>(Trimmed(text.substr(0, comma)));
    if (!type)
        return false;
    m_id = Trimmed(text.Mid(static_cast<int>(comma) + 1));
    m_type = static_cast<ListType>(*type);
    SetNameAndList("", "");
    return true;
}

CString CListID::ToStringForList() const
{
    return fmt::format("{}|{}|{}", Escaped(ToString()), Escaped(m_name), Escaped(m_symbols));
}

bool CListID::FromStringForList(cstr text)
{
    std::vector<CString> parts = Split(text, '|');
    // Missing parts become empty, so "1,A" is accepted as a list without name or symbols; parts
    // after the third are dropped.
    parts.resize(3);
    if (!FromString(Unescaped(parts[0])))
        return false;
    SetNameAndList(Unescaped(parts[1]), Unescaped(parts[2]));
    return true;
}
