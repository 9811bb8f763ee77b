/*
 * Holds all settings in memory as one ini file behind a lock, while a CRegConfig holds just its
 * key. Each access goes through WithStore, which reads the file on first use and again when the
 * data folder has changed. Changes stay in memory and set `changed` until Flush writes them.
 * Paths, names and values are escaped on their way into the maps and names and values unescaped on
 * their way out, so look nothing up with a raw text.
 */
#include "platform/settings/RegConfig.h"

#include "platform/core/Encoding.h"
#include "platform/core/Guarded.h"
#include "platform/settings/FileProblems.h"
#include "platform/settings/IniFile.h"

namespace {

// Writes each byte as %XX that an ini file would change or misread.
CString Escaped(std::string_view bytes)
{
    // In valid UTF-8 the bytes from 0x80 stay readable; otherwise each is escaped, so that the
    // file as a whole remains UTF-8. " a=b" becomes "%20a%3Db", and "%41" becomes "%2541", so it
    // doesn't come back as "A".
    const bool isText = IsValidUtf8(bytes);
    CString text;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const auto byte = static_cast<unsigned char>(bytes[i]);
        const bool isOuterBlank = byte == ' ' && (i == 0 || i + 1 == bytes.size());
        const bool isSpecial = std::string_view("%=[];#").find(bytes[i]) != std::string_view::npos;
        if (byte < ' ' || isOuterBlank || isSpecial || (byte >= 0x80 && !isText))
            text += fmt::format("%{:02X}", byte);
        else
            text += bytes[i];
    }
    return text;
}

CString Unescaped(std::string_view text)
{
    CString bytes;
    for (std::size_t i = 0; i < text.size(); ++i) {
        auto byte = static_cast<unsigned char>(text[i]);
        // from_chars reads at most two digits, and `i` is left on the last one read: for "%41" at
        // 0 it becomes 2. If no digit follows, `i` and the '%' stay as they are.
        if (byte == '%' && i + 2 < text.size())
            i = std::from_chars(&text[i + 1], &text[i + 2] + 1, byte, 16).ptr - text.data() - 1;
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

bool IsAtOrBelow(cstr section, cstr path)
{
    // The added backslash keeps "App\10" from counting as below "App\1". An empty path covers
    // every section.
    return path.empty() || EqualsNoCase(section, path) || StartsWithNoCase(section, path + '\\');
}

struct Store {
    Path file;
    CIniFile values;
    bool changed = false;

    // Drops what is in memory, unsaved changes included, before reading. A file that doesn't exist
    // is no damage and leaves the store empty.
    void Open(const Path& wanted)
    {
        *this = {wanted};
        if (!FileExists(file))
            return;
        const auto bytes = ReadFile(file);
        values = CIniFile(bytes.value_or({}));
        if (!bytes || bytes->empty() || values.HadStrayLines()) {
            ReportDamagedFile(file, bytes ? "empty, or stray lines" : bytes.error().detail);
            changed = true;  // the lines that could be read are written to a new file
        }
    }
};

Guarded<Store>& TheStore()
{
    static Guarded<Store> store;
    return store;
}

template <class Use>
auto WithStore(Use use)
{
    return TheStore().With([&](Store& store) {
        // The path is empty at first, so the first access opens the store too.
        if (const Path file = DataFolder() / "Settings.ini"; store.file != file)
            store.Open(file);
        return use(store);
    });
}

template <class Change>
void ChangeStore(Change change)
{
    // `change` returns whether it altered anything. The |= keeps an earlier change that is still
    // unsaved.
    WithStore([&](Store& store) { store.changed |= change(store.values.GetSections()); });
}

}  // namespace

int CRegConfig::Load(cstr section, cstr name, int fallback) const
{
    return ParseNumber<int>(Load(section, name, CString())).value_or(fallback);
}

CString CRegConfig::Load(cstr section, cstr name, cstr fallback) const
{
    return WithStore([&](const Store& store) {
        const CString* value = store.values.Find(PathOf(section), Escaped(name));
        return value ? Unescaped(*value) : fallback;
    });
}

bool CRegConfig::Has(cstr section, cstr name) const
{
    return WithStore([&](const Store& store) { return store.values.Find(PathOf(section), Escaped(name)) != nullptr; });
}

std::vector<CString> CRegConfig::GetNames(cstr section) const
{
    return WithStore([&](Store& store) {
        std::vector<CString> names;
        const auto& sections = store.values.GetSections();
        if (const auto found = sections.find(PathOf(section)); found != sections.end()) {
            for (const auto& [name, value] : found->second)
                names.push_back(Unescaped(name));
        }
        return names;
    });
}

bool CRegConfig::IsEmpty() const
{
    // DeleteValue can leave a section without values, so only sections that hold some count.
    return WithStore([path = PathOf({})](Store& store) {
        return std::ranges::none_of(store.values.GetSections(), [&](const auto& entry) {
            return !entry.second.empty() && IsAtOrBelow(entry.first, path);
        });
    });
}

void CRegConfig::Save(cstr section, cstr name, int value) const
{
    Save(section, name, std::to_string(value));
}

void CRegConfig::Save(cstr section, cstr name, cstr value) const
{
    ChangeStore([&](CIniFile::Sections& sections) {
        const CString text = Escaped(value);
        // `isNew` matters when an empty text is saved under a new name: the texts are equal then,
        // but the store has changed. Saving the same value again causes no write.
        const auto [place, isNew] = sections[PathOf(section)].try_emplace(Escaped(name));
        return std::exchange(place->second, text) != text || isNew;
    });
}

void CRegConfig::DeleteValue(cstr section, cstr name) const
{
    ChangeStore([&](CIniFile::Sections& sections) { return sections[PathOf(section)].erase(Escaped(name)) > 0; });
}

void CRegConfig::DeleteSection(cstr section) const
{
    // An empty `section` deletes everything at this key and below it.
    ChangeStore([path = PathOf(section)](CIniFile::Sections& sections) {
        return std::erase_if(sections, [&](const auto& entry) { return IsAtOrBelow(entry.first, path); }) > 0;
    });
}

void CRegConfig::BeginSection(cstr section, cstr shared) const
{
    // Values already there are left alone. The lock is taken anew for each step below, so this is
    // not one step for other threads; sections below `shared` are not copied.
    if (!GetNames(section).empty())
        return;
    for (cstr name : GetNames(shared))
        Save(section, name, Load(shared, name, ""));
}

void CRegConfig::CopyTo(const CRegConfig& target) const
{
    ChangeStore([&, path = PathOf({})](CIniFile::Sections& sections) {
        // Loops over a copy, because adding sections to the map while walking it could also visit
        // the new ones, without end if `target` lies below this key.
        for (const auto& [section, values] : CIniFile::Sections(sections)) {
            if (!IsAtOrBelow(section, path))
                continue;
            // From "App\1\Bars" the path "App\1" is cut, which leaves "\Bars"; PathOf drops the
            // empty part and gives "App\2\Bars" for the target "App\2". The rest is unescaped
            // first, since PathOf escapes it again.
            auto& copies = sections[target.PathOf(Unescaped(section.Mid(path.GetLength())))];
            for (const auto& [name, value] : values)
                copies[name] = value;
        }
        return true;
    });
}

bool CRegConfig::Flush()
{
    return WithStore([](Store& store) {
        // After a failure `changed` stays true, so the next Flush tries again.
        if (store.changed)
            store.changed = !WriteFileOrReport(store.file, store.values.ToText());
        return !store.changed;
    });
}

CString CRegConfig::PathOf(cstr section) const
{
    // Skipping empty parts lets an empty key or section leave no stray backslash. Escaped doesn't
    // touch backslashes, so the path can be escaped as a whole.
    return Escaped(Join(Split(m_key + '\\' + section, '\\', EmptyParts::Skip), "\\"));
}
