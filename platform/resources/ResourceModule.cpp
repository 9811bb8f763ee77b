/*
 * Loads a resource file into memory, checks it and indexes its entries by kind, number and name.
 * The file is a signature, a checksum of four bytes and then records of kind, number, name and
 * data, which CRecordReader takes off one by one. The index holds views into m_bytes, so they live
 * exactly as long as their module.
 */
#include "platform/resources/ResourceModule.h"

namespace {

constexpr std::string_view SIGNATURE = "velVersion 1";
constexpr std::size_t NUMBER_BYTES = 4;
constexpr std::size_t HEADER_BYTES = SIGNATURE.size() + NUMBER_BYTES;

// Keeps two running sums below the modulus and packs them into one number: the single byte 'a'
// (97) makes both sums 98 and gives 0x00620062.
UINT Adler32(std::string_view bytes)
{
    constexpr UINT modulus = 65521;
    UINT sum = 1, sumOfSums = 0;
    for (const BYTE byte : bytes) {
        sum = (sum + byte) % modulus;
        sumOfSums = (sumOfSums + sum) % modulus;
    }
    return sumOfSums << 16 | sum;
}

bool IsIntact(std::string_view file)
{
    // The size comes first, because substr below throws when it starts beyond the end.
    if (file.size() < HEADER_BYTES || !file.starts_with(SIGNATURE))
        return false;
    const UINT checksum = CRecordReader(file.substr(SIGNATURE.size())).Number();
    return checksum == Adler32(file.substr(HEADER_BYTES));
}

}  // namespace

int CRecordReader::Number()
{
    // The lowest byte comes first: 01 02 00 00 is 513. Bytes missing at the end count as 0.
    UINT number = 0;
    int shift = 0;
    for (const BYTE byte : Take(NUMBER_BYTES)) {
        number |= static_cast<UINT>(byte) << shift;
        shift += 8;
    }
    return static_cast<int>(number);
}

std::string_view CRecordReader::Bytes()
{
    return Take(static_cast<UINT>(Number()));
}

std::string_view CRecordReader::Take(std::size_t count)
{
    // substr shortens a count that is larger than the rest, so a wrong length ends the record
    // instead of reading past it.
    const std::string_view taken = m_rest.substr(0, count);
    m_rest.remove_prefix(taken.size());
    return taken;
}

// Reads a resource file. The error messages stand in the code, because without the module there are no texts.
std::unique_ptr<CResourceModule> CResourceModule::Read(const Path& file, CString& error)
{
    auto bytes = ReadFile(file);
    if (!bytes || !IsIntact(*bytes)) {
        error = fmt::format("資源檔{}，請重新安裝。\n\n{}", bytes ? "已損壞" : "無法讀取", file.string());
        return nullptr;
    }

    auto module = std::make_unique<CResourceModule>();
    // The bytes must be in their final place before any view is made, since moving a short string
    // copies its characters.
    module->m_bytes = std::move(*bytes);
    CRecordReader reader(std::string_view(module->m_bytes).substr(HEADER_BYTES));
    while (!reader.AtEnd()) {
        const auto kind = static_cast<ResourceKind>(reader.Number());
        const Entry entry{static_cast<UINT>(reader.Number()), reader.Bytes(), reader.Bytes()};
        // For a repeated key the first entry stays. The entry keeps its name as written; only the
        // key is in upper case.
        module->m_entries.emplace(MakeKey(kind, entry.id, entry.name), entry);
    }
    return module;
}

std::optional<std::string_view> CResourceModule::Find(ResourceKind kind, UINT id, std::string_view name) const
{
    const auto found = m_entries.find(MakeKey(kind, id, name));
    return found == m_entries.end() ? std::nullopt : std::optional(found->second.data);
}

std::vector<CResourceModule::Entry> CResourceModule::List(ResourceKind kind) const
{
    std::vector<Entry> entries;
    // The map's order makes the result sorted by number, then by upper-case name.
    for (const auto& [key, entry] : m_entries) {
        if (std::get<ResourceKind>(key) == kind)
            entries.push_back(entry);
    }
    return entries;
}

CResourceModule::Key CResourceModule::MakeKey(ResourceKind kind, UINT id, std::string_view name)
{
    return {kind, id, CString(name).MakeUpper()};
}
