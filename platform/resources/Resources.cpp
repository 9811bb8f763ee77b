/*
 * Keeps a module for each language and serves texts, raw files and sounds from the one in force.
 * LoadResourceModule only swaps a pointer, and look-ups go through CurrentResourceModule, which
 * falls back on the traditional module and then on an empty one. A module is read once and kept,
 * so switching back reads no file and views from before a switch stay valid.
 */
#include "platform/resources/Resources.h"

#include "platform/core/Encoding.h"
#include "platform/resources/ResourceModule.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <unordered_map>
#include <utility>

namespace {

// Null until a language is loaded. A module is complete before its pointer is stored and constant
// afterwards, so readers need no lock.
std::atomic<const CResourceModule*> currentModule;

// Modules are never freed: callers keep views into them, also on threads that outlive main().
const CResourceModule* ModuleOf(Language language, CString& error)
{
    static std::mutex mutex;
    static const CResourceModule* modules[2];

    const std::lock_guard lock(mutex);
    // A reference to the slot, so that the assignment below fills it. A failed read leaves null
    // there, and the next call tries again.
    const CResourceModule*& module = modules[static_cast<int>(language)];
    const char* name = language == Language::TraditionalChinese ? "velVersion.zh-TW.res" : "velVersion.zh-CN.res";
    if (!module)
        module = CResourceModule::Read(ProgramFolder() / "resources" / name, error).release();
    return module;
}

const CResourceModule& DefaultModule()
{
    static const CResourceModule empty;
    CString error;
    if (const CResourceModule* module = ModuleOf(Language::TraditionalChinese, error))
        return *module;
    std::fprintf(stderr, "%s\n", error.c_str());
    return empty;
}

CString WithSimplifiedCharacters(std::string_view text)
{
    // The table is built at the first call, from the module then in force.
    static const auto simplified = [] {
        const std::u32string pairs = ToUtf32(LoadRawResource("simplified-characters.txt"));
        std::unordered_map<char32_t, char32_t> characters;
        // The file is a row of pairs, each character followed by its replacement. A single
        // character left at the end is ignored.
        for (std::size_t i = 0; i + 1 < pairs.size(); i += 2)
            characters.emplace(pairs[i], pairs[i + 1]);
        return characters;
    }();
    std::u32string characters = ToUtf32(text);
    for (char32_t& character : characters) {
        if (const auto found = simplified.find(character); found != simplified.end())
            character = found->second;
    }
    return ToUtf8(characters);
}

}  // namespace

const CResourceModule& CurrentResourceModule()
{
    // The pointer is read once, so the module that was tested is the one returned even if another
    // thread switches.
    if (const CResourceModule* module = currentModule)
        return *module;
    // Runs once, also when several threads arrive together. If it ends with the empty module, that
    // stays the default until LoadResourceModule succeeds.
    static const CResourceModule& defaultModule = DefaultModule();
    return defaultModule;
}

bool LoadResourceModule(Language language, CString& error)
{
    const CResourceModule* module = ModuleOf(language, error);
    if (module)
        currentModule = module;
    return module != nullptr;
}

CString LoadString(UINT id)
{
    return CurrentResourceModule().Find(ResourceKind::String, id).value_or("");
}

// Only the simplified module has words to replace.
CString TranslateText(CString text)
{
    const std::vector<CString> words = Split(LoadRawResource("simplified-words.txt"), '\n', EmptyParts::Skip);
    // Each line is a word, a tab and its replacement. Words must go before characters: once 選擇權
    // has become 选择权, a traditional word no longer matches.
    for (cstr word : words) {
        const int tab = word.Find('\t');
        text.Replace(word.Left(tab), word.Mid(tab + 1));
    }
    return words.empty() ? text : WithSimplifiedCharacters(text);
}

CString ToSearchText(cstr text)
{
    // The result has simplified characters whichever module is in force, so it is for comparing
    // and not for display.
    return ToUpper(WithSimplifiedCharacters(WithHalfWidth(text)));
}

CommandTexts LoadCommandTexts(UINT command)
{
    CString rest = LoadString(command);
    // Cuts the first line off `rest` and returns it. Without a line break `rest` stays as it is
    // and is returned again, so "a\nb" gives a, b, b.
    const auto nextLine = [&rest] {
        const int end = rest.Find('\n');
        return end < 0 ? rest : std::exchange(rest, rest.Mid(end + 1)).Left(end);
    };
    return {nextLine(), nextLine(), nextLine()};
}

std::string_view LoadRawResource(UINT id)
{
    return CurrentResourceModule().Find(ResourceKind::Raw, id).value_or("");
}

std::string_view LoadRawResource(std::string_view name)
{
    // Named files all have the number 0 and are told apart by name.
    return CurrentResourceModule().Find(ResourceKind::Raw, 0, name).value_or("");
}

std::vector<CString> ListRawResources(std::string_view prefix)
{
    std::vector<CString> names;
    for (const auto& entry : CurrentResourceModule().List(ResourceKind::Raw)) {
        // Files with only a number have no name and would otherwise match an empty prefix. Unlike
        // the look-up by name, the prefix is compared with its case.
        if (!entry.name.empty() && entry.name.starts_with(prefix))
            names.emplace_back(entry.name);
    }
    return names;
}

std::string_view LoadSoundResource(UINT id)
{
    return CurrentResourceModule().Find(ResourceKind::Sound, id).value_or("");
}
