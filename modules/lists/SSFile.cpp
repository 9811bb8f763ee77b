// The file: a signature, the number of entries, then the name and the data of each, both with their length in front.
// Numbers have 32 bits, lowest byte first.
#include "modules/lists/SSFile.h"

#include <algorithm>

namespace {

constexpr UINT IDS_FILE_TOO_LARGE = 46724;  // 檔案太大

constexpr std::string_view SIGNATURE = "PELMSS\r\n\x01";  // the last byte is the version
constexpr const char* FILE_COUNT = "FileHeadFileCount";
constexpr std::size_t NUMBER_BYTES = 4;

// Keeps the low 32 bits, lowest byte first: 258 becomes 02 01 00 00. A negative int keeps its bit
// pattern and so comes back unchanged from ReadInt.
std::string ToBytes(std::size_t number)
{
    std::string bytes;
    for (std::size_t at = 0; at < NUMBER_BYTES; ++at)
        bytes += static_cast<char>(number >> (8 * at));
    return bytes;
}

// Moves `rest` past the number, so that calls in a row read one field after another.
std::optional<UINT> TakeNumber(std::string_view& rest)
{
    if (rest.size() < NUMBER_BYTES)
        return std::nullopt;
    UINT number = 0;
    // Without the cast to BYTE, a byte of 0x80 or more would be negative where char is signed.
    for (std::size_t at = 0; at < NUMBER_BYTES; ++at)
        number |= UINT{static_cast<BYTE>(rest[at])} << (8 * at);
    rest.remove_prefix(NUMBER_BYTES);
    return number;
}

// The result is a view into the caller's buffer and is valid only as long as that buffer. The
// length is checked against the bytes that are left, since it comes from the file.
std::optional<std::string_view> TakeBytes(std::string_view& rest)
{
    const std::optional<UINT> length = TakeNumber(rest);
    if (!length || *length > rest.size())
        return std::nullopt;
    const std::string_view bytes = rest.substr(0, *length);
    rest.remove_prefix(*length);
    return bytes;
}

}  // namespace

bool CSSFile::HasSignature(const Path& file)
{
    return ReadFile(file, MAX_BYTES).value_or("").starts_with(SIGNATURE);
}

Result<CSSFile> CSSFile::Open(const Path& file, std::size_t maxBytes)
{
    const Result<std::string> content = ReadFile(file, maxBytes);
    if (!content)
        return content.error();

    const Error damaged{0, file.string() + " is no export file, or is damaged"};
    std::string_view rest = *content;
    if (!rest.starts_with(SIGNATURE))
        return damaged;
    rest.remove_prefix(SIGNATURE.size());

    const std::optional<UINT> count = TakeNumber(rest);
    CSSFile store;
    // Reads until the bytes run out, not `count` times, so extra bytes at the end are also
    // noticed.
    while (!rest.empty()) {
        const auto name = TakeBytes(rest);
        const auto bytes = TakeBytes(rest);
        if (!name || !bytes)
            return damaged;
        store.Write(*name, *bytes);
    }
    // A missing count differs from any size. A repeated name overwrites its first entry, so three
    // claimed entries with two equal names leave two and the file is refused.
    if (count != store.m_entries.size())
        return damaged;
    return store;
}

Result<> CSSFile::Save(const Path& file) const
{
    std::string content = std::string(SIGNATURE) + ToBytes(m_entries.size());
    for (const auto& [name, bytes] : m_entries)
        content += ToBytes(name.size()) + name + ToBytes(bytes.size()) + bytes;
    // Checked before writing, so an existing file stays as it is. The limit also keeps each length
    // within 32 bits.
    if (content.size() > MAX_BYTES)
        return Error{IDS_FILE_TOO_LARGE, file.string()};
    return WriteFileAtomically(file, content);
}

CString CSSFile::ItemName(cstr group, cstr item, int index)
{
    return fmt::format("{}{}_{}", group, item, index);
}

std::optional<std::string> CSSFile::Read(cstr name) const
{
    const auto found = m_entries.find(name);
    return found == m_entries.end() ? std::nullopt : std::optional(found->second);
}

std::optional<int> CSSFile::ReadInt(cstr name) const
{
    // The string has to outlive the view that TakeNumber reads from. A missing entry or one with
    // fewer than four bytes gives no number.
    const std::string bytes = Read(name).value_or("");
    std::string_view rest = bytes;
    return TakeNumber(rest);
}

void CSSFile::WriteInt(cstr name, int value)
{
    Write(name, ToBytes(value));
}

int CSSFile::GetFileCount() const
{
    // The count is data from the file: -5 gives 0, and 1000 in a store with 7 entries gives 7.
    return std::clamp(ReadInt(FILE_COUNT).value_or(0), 0, static_cast<int>(m_entries.size()));
}

void CSSFile::SetFileCount(int count)
{
    WriteInt(FILE_COUNT, count);
}
