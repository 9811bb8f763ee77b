/*
 * Parses XML from text, bytes or files into a pugi document and writes it back. Loads from bytes
 * pass through LoadDeclared, which picks the decoder, and end in LoadString, which parses UTF-8
 * and checks the depth. LoadStringA and LoadFile count the parts first; LoadSettingsFile skips
 * that count but reports damage. Saving prints the root element and prefers Big5, with UTF-8 for
 * names that Big5 lacks.
 */
#include "modules/xml/XmlDoc.h"

#include "modules/xml/AttrText.h"
#include "platform/core/Encoding.h"
#include "platform/settings/FileProblems.h"

namespace {

constexpr UINT IDS_FILE_TOO_LARGE = 46724;  // 檔案太大

CString DeclarationOf(std::string_view bytes)
{
    // Lower case lets "GB2312" match too. Text before "<?xml", even a byte order mark, means that
    // no declaration is found.
    return bytes.starts_with("<?xml") ? ToLower(bytes.substr(0, bytes.find('>'))) : CString();
}

// Refuses deeply nested documents: functions that visit them recursively would overflow the stack.
struct DepthLimit : pugi::xml_tree_walker {
    // Returning false ends the walk and makes traverse() return false. The root element has depth
    // 0, so 200 levels pass and the 201st is refused.
    bool for_each(pugi::xml_node&) override { return depth() < CXmlDoc::MAX_DEPTH; }
};

// True when a name cannot be written in Big5. In texts such characters can be written as numbers (&#...;), in names
// they cannot.
bool HasNameOutsideBig5(pugi::xml_node node)
{
    const auto isOutside = [](const pugi::xml_attribute& attribute) { return !ToBig5(attribute.name()); };
    return !ToBig5(node.name()) || std::any_of(node.attributes_begin(), node.attributes_end(), isOutside)
           || std::any_of(node.begin(), node.end(), HasNameOutsideBig5);
}

struct TextWriter : pugi::xml_writer {
    void write(const void* data, std::size_t size) override { text.append(static_cast<const char*>(data), size); }
    CString text;
};

}  // namespace

Result<> CXmlDoc::LoadString(std::string_view text)
{
    // The default flags would drop comments. The encoding is fixed because the text has already
    // been converted, whatever its declaration says.
    const auto parsed = m_document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_comments,
                                               pugi::encoding_utf8);
    if (DepthLimit limit; parsed && m_document.traverse(limit))
        return {};
    // After an error pugi keeps what it has parsed so far; the reset makes GetRoot() empty.
    m_document.reset();
    return Error{0, parsed ? "nested too deeply" : fmt::format("{} at byte {}", parsed.description(), parsed.offset)};
}

// Counts tags and attributes before parsing takes memory for them. Also correct for Big5 and GB2312, where "<" and
// quotes are never part of another character.
bool CXmlDoc::HasTooManyParts(std::string_view bytes)
{
    // An attribute has two quotes, so 250,000 attributes allow 500,000 quotes. Quotes in texts and
    // the "<" of closing tags count too: <b></b> counts as two tags.
    const auto isQuote = [](char each) { return each == '"' || each == '\''; };
    return std::ranges::count(bytes, '<') > MOST_TAGS || std::ranges::count_if(bytes, isQuote) > 2 * MOST_ATTRIBUTES;
}

Result<> CXmlDoc::LoadStringA(std::string_view bytes)
{
    // A refusal by the count never reaches LoadString, so the previous document must be dropped
    // here.
    m_document.reset();
    return HasTooManyParts(bytes) ? Error{0, "too many elements or attributes"} : LoadDeclared(bytes);
}

Result<> CXmlDoc::LoadDeclared(std::string_view bytes)
{
    const CString declaration = DeclarationOf(bytes);
    if (declaration.Contains("gb2312"))
        return LoadString(FromGb2312(bytes));
    // Any other declared encoding is treated like a missing declaration.
    return LoadString(declaration.Contains("big5") ? FromBig5(bytes) : FromUtf8OrBig5(bytes));
}

Result<> CXmlDoc::LoadFile(const Path& file, std::size_t mostBytes)
{
    m_document.reset();
    const auto bytes = ReadFile(file, mostBytes);
    return bytes ? LoadStringA(*bytes) : bytes.error();
}

bool CXmlDoc::LoadSettingsFile(const Path& file)
{
    m_document.reset();
    const auto bytes = ReadFile(file, MOST_FILE_BYTES);
    // Calls LoadDeclared, not LoadStringA, so that the limits on tags and attributes do not apply.
    const Result<> loaded = bytes ? LoadDeclared(*bytes) : bytes.error();
    // A missing file is no damage: the result is false, but nothing is reported.
    if (!loaded && FileExists(file))
        ReportDamagedFile(file, loaded.error().detail);
    return loaded.has_value();
}

std::string CXmlDoc::ToFileBytes() const
{
    return XmlFileBytesOf(GetRoot());
}

Result<> CXmlDoc::SaveFile(const Path& file, std::size_t mostBytes) const
{
    const std::string bytes = ToFileBytes();
    // The same limits as in LoadFile, applied to the encoded bytes, where ">" in a text already
    // takes the four bytes of "&gt;".
    const bool isReadable = bytes.size() <= mostBytes && !HasTooManyParts(bytes);
    return isReadable ? WriteFileAtomically(file, bytes) : Error{IDS_FILE_TOO_LARGE, file.string()};
}

bool CXmlDoc::SaveSettingsFile(const Path& file) const
{
    return WriteFileOrReport(file, ToFileBytes(), MOST_FILE_BYTES);
}

CString XmlTextOf(pugi::xml_node element)
{
    TextWriter writer;
    element.print(writer, " ", pugi::format_indent, pugi::encoding_utf8);
    return std::move(writer.text);
}

std::string XmlFileBytesOf(pugi::xml_node element)
{
    const CString text = XmlTextOf(element);
    const std::string big5 = ToBig5Xml(text);
    // The quick search for "&#" spares most documents the walk through all names. A numbered
    // character in a text is no reason to leave Big5; one in a name is.
    if (big5.find("&#") != big5.npos && HasNameOutsideBig5(element))
        return "<?xml version='1.0' encoding='utf-8' ?>\n" + ToUtf8(ToUtf32(text));
    return "<?xml version='1.0' encoding='big5' ?>\n" + big5;
}

bool CXmlUtil::GetAttr(pugi::xml_node element, cstr name, CString& value)
{
    const pugi::xml_attribute attribute = element.attribute(name.c_str());
    if (attribute)
        value = attribute.value();
    // Tests whether the attribute exists, not whether it has text: e="" gives true and an empty
    // value.
    return !attribute.empty();
}

bool CXmlUtil::GetAttr(pugi::xml_node element, cstr name, int& value)
{
    const std::optional<int> number = AttrText<int>::Read(element.attribute(name.c_str()).value());
    value = number.value_or(value);
    return number.has_value();
}

std::optional<CString> CXmlUtil::GetValue(pugi::xml_node element, cstr name)
{
    // An attribute that is present but empty still wins over a child element. A child without text
    // gives an empty string, not nullopt.
    if (const auto attribute = element.attribute(name.c_str()))
        return attribute.value();
    if (const auto child = element.child(name.c_str()))
        return child.text().get();
    return std::nullopt;
}
