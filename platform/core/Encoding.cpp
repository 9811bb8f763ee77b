/*
 * Decodes and encodes UTF-8 by hand and leaves the other encodings to iconv. TakeCharacter is the
 * base for validation, UTF-32 and Big5 lengths: it eats a text from the front and reports a bad
 * byte without stopping the caller. CConverter wraps an iconv state and halts at bytes it can't
 * convert, so that its callers choose between a replacement, a numeric reference and failure.
 */
#include "platform/core/Encoding.h"

#include <cerrno>
#include <iconv.h>
#include <stdexcept>

namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;

// Removes one character from the front of a text that is not empty. Where no valid character stands, it removes one
// byte and returns nullopt.
std::optional<char32_t> TakeCharacter(std::string_view& text)
{
    const auto lead = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (lead < 0x80)
        return lead;

    // The lead byte tells how many bytes follow. Stray follower bytes and leads above F4 are
    // refused in the next test.
    const std::size_t followers = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC0 || lead > 0xF4 || text.size() < followers)
        return std::nullopt;
    // The mask keeps the payload of the lead: five bits with one follower, four with two, three
    // with three. E5 8F B0 gives 5, then 14F, then 53F0.
    char32_t character = lead & (0x3F >> followers);
    for (const char byte : text.substr(0, followers)) {
        // So far only the lead has been removed, so the bytes after it get their own chance to
        // start a character.
        if ((byte & 0xC0) != 0x80)
            return std::nullopt;
        character = character << 6 | (byte & 0x3F);
    }

    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // Refuses overlong forms, such as C0 AF for 2F, and the surrogates, which are no characters.
    if (character < smallest[followers] || character > 0x10FFFF || (character >= 0xD800 && character <= 0xDFFF))
        return std::nullopt;
    text.remove_prefix(followers);
    return character;
}

int TakeBig5Width(std::string_view& text)
{
    // A byte that is no valid UTF-8 counts as two, like the replacement character.
    return TakeCharacter(text).value_or(REPLACEMENT) < 0x80 ? 1 : 2;
}

class CConverter {
public:
    // iconv_open takes the target encoding first, the reverse of this constructor.
    CConverter(const char* from, const char* to)
        : m_state(iconv_open(to, from))
    {
        if (m_state == reinterpret_cast<iconv_t>(-1))
            throw std::runtime_error(fmt::format("the C library cannot convert {} to {}", from, to));
    }
    // A copy would close the same iconv state twice.
    CConverter(const CConverter&) = delete;
    ~CConverter() { iconv_close(m_state); }

    // Append converts `input` up to the first bytes that cannot be converted; these stay in `input`. True: everything
    // was converted.
    bool Append(std::string_view& input, std::string& output)
    {
        auto* in = const_cast<char*>(input.data());
        std::size_t inLeft = input.size();
        for (bool more = inLeft > 0; more;) {
            char buffer[4096];
            char* out = buffer;
            std::size_t outLeft = sizeof buffer;
            // E2BIG means that the buffer is full, so the loop goes on with the rest. Any other
            // error ends it, with `in` at the bytes that failed.
            more = iconv(m_state, &in, &inLeft, &out, &outLeft) == static_cast<std::size_t>(-1) && errno == E2BIG;
            output.append(buffer, out);
        }
        input = {in, inLeft};
        return input.empty();
    }

private:
    iconv_t m_state;
};

CConverter& Big5Encoder()
{
    // One converter per thread: an iconv state must not be used by two threads at once.
    thread_local CConverter converter("UTF-8", "CP950");
    return converter;
}

CString Decode(CConverter& converter, std::string_view bytes)
{
    CString text;
    // Append returns false only with bytes left, so there is one to remove. Each round drops a
    // single byte and tries again from the next.
    while (!converter.Append(bytes, text)) {
        text += ToUtf8(REPLACEMENT);
        bytes.remove_prefix(1);
    }
    return text;
}

}  // namespace

bool IsValidUtf8(std::string_view bytes)
{
    while (!bytes.empty()) {
        if (!TakeCharacter(bytes))
            return false;
    }
    return true;
}

std::u32string ToUtf32(std::string_view text)
{
    std::u32string characters;
    while (!text.empty())
        characters += TakeCharacter(text).value_or(REPLACEMENT);
    return characters;
}

CString ToUtf8(char32_t character)
{
    const int followers = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr unsigned char leads[] = {0, 0xC0, 0xE0, 0xF0};
    // U+8A31 has two followers: the lead is E0 | 8 = E8, and the loop adds A8 and B1, six bits at
    // a time.
    CString text(1, static_cast<char>(leads[followers] | character >> 6 * followers));
    for (int i = followers - 1; i >= 0; --i)
        text += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
    return text;
}

CString ToUtf8(std::u32string_view characters)
{
    CString text;
    for (const char32_t character : characters)
        text += ToUtf8(character);
    return text;
}

CString WithHalfWidth(std::string_view text)
{
    constexpr char32_t firstFullWidth = 0xFF01, lastFullWidth = 0xFF5E, fullWidthOffset = 0xFEE0;
    // Blanks that web pages and other programs put beside a number, also those of no width.
    constexpr std::u32string_view blanks = U"\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009"
                                           U"\u200A\u200B\u200E\u200F\u2028\u2029\u202F\u205F\u2060\u3000\uFEFF";
    std::u32string characters = ToUtf32(text);
    for (char32_t& character : characters) {
        // Blanks without width become a space too instead of vanishing, so they still separate
        // what stands on either side. U+3000 lies outside the full-width range and is handled
        // here.
        if (blanks.find(character) != blanks.npos)
            character = ' ';
        else if (character >= firstFullWidth && character <= lastFullWidth)
            character -= fullWidthOffset;
    }
    return ToUtf8(characters);
}

std::optional<std::string> ToBig5(std::string_view text)
{
    std::string bytes;
    // Bytes converted before a failure are dropped with `bytes`; the caller gets all or nothing.
    return Big5Encoder().Append(text, bytes) ? std::optional(std::move(bytes)) : std::nullopt;
}

std::string ToBig5Xml(std::string_view text)
{
    std::string bytes;
    while (!text.empty()) {
        const std::string_view rest = text;
        const char32_t character = TakeCharacter(text).value_or(REPLACEMENT);
        // The encoder gets single characters: it reads thousands ahead before it reports one that Big5 lacks, which
        // would take minutes for a long text of such characters.
        std::string_view single = rest.substr(0, rest.size() - text.size());
        if (character < 0x80)
            bytes += static_cast<char>(character);
        else if (!Big5Encoder().Append(single, bytes))
            bytes += fmt::format("&#{};", static_cast<std::uint32_t>(character));
    }
    return bytes;
}

CString FromBig5(std::string_view bytes)
{
    thread_local CConverter converter("CP950", "UTF-8");
    return Decode(converter, bytes);
}

CString FromGb2312(std::string_view bytes)
{
    CConverter converter("GBK", "UTF-8");
    return Decode(converter, bytes);
}

CString FromUtf8OrBig5(std::string_view bytes)
{
    // FE and FF don't occur in UTF-8, so these marks are tested first. The mark is cut off before
    // decoding, or it would stay in the text as a character.
    if (bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xFE\xFF")) {
        CConverter converter(bytes[0] == '\xFF' ? "UTF-16LE" : "UTF-16BE", "UTF-8");
        return Decode(converter, bytes.substr(2));
    }
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (bytes.starts_with(byteOrderMark))
        bytes.remove_prefix(byteOrderMark.size());
    // UTF-8 is tried before Big5 because its strict form rarely fits Big5 text by chance. Pure
    // ASCII passes here unchanged.
    return IsValidUtf8(bytes) ? CString(bytes) : FromBig5(bytes);
}

CString EscapeHtml(CString text)
{
    // The ampersand must come first, or the "&" of "&lt;" would be escaped again.
    text.Replace("&", "&amp;");
    text.Replace("<", "&lt;");
    text.Replace(">", "&gt;");
    text.Replace("\"", "&quot;");
    return text;
}

int Big5Length(std::string_view text)
{
    int length = 0;
    while (!text.empty())
        length += TakeBig5Width(text);
    return length;
}

CString CutToBig5Length(std::string_view text, int length)
{
    for (std::string_view rest = text; !rest.empty();) {
        // Taken before the next character is removed, so the cut falls in front of the one that no
        // longer fits. With "a台積電" and 4, the length runs 3, 1, -1 and the first four UTF-8 bytes
        // remain.
        const std::size_t taken = text.size() - rest.size();
        if ((length -= TakeBig5Width(rest)) < 0)
            return text.substr(0, taken);
    }
    return text;
}
