#include "platform/resources/Resources.h"

#include "platform/resources/ResourceModule.h"

#include <atomic>
#include <bit>
#include <cstdio>
#include <map>
#include <mutex>
#include <utility>

namespace {

std::atomic<const CResourceModule*> currentModule;

// Modules are never freed: callers keep views into them, also on threads that outlive main().
const CResourceModule* ModuleOf(Language language, CString& error)
{
    static std::mutex mutex;
    static const CResourceModule* modules[2];

    const std::lock_guard lock(mutex);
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

}  // namespace

const CResourceModule& CurrentResourceModule()
{
    if (const CResourceModule* module = currentModule)
        return *module;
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

// Translates a text into the language of the module. Whole words are replaced first. Single characters are looked up in
// a map, since searching the text for each of them would take too long.
CString TranslateText(CString text)
{
    std::map<std::string_view, std::string_view> characters;
    for (std::string_view rest = LoadRawResource("simplified.txt"); !rest.empty();) {
        constexpr std::size_t characterBytes = 3;
        const std::string_view line = rest.substr(0, rest.find('\n')), from = line.substr(0, line.find('\t')),
                               to = line.substr(from.size() + 1);
        rest.remove_prefix(line.size() + 1);
        if (from.size() > characterBytes)
            text.Replace(from, to);
        else
            characters.try_emplace(from, to);
    }
    if (characters.empty())
        return text;
    CString translated;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t bytes = std::max<std::size_t>(std::countl_one(static_cast<unsigned char>(text[at])), 1);
        const std::string_view character = std::string_view(text).substr(at, bytes);
        const auto found = characters.find(character);
        translated += found == characters.end() ? character : found->second;
        at += bytes;
    }
    return translated;
}

CommandTexts LoadCommandTexts(UINT command)
{
    CString rest = LoadString(command);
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
    return CurrentResourceModule().Find(ResourceKind::Raw, 0, name).value_or("");
}

std::vector<CString> ListRawResources(std::string_view prefix)
{
    std::vector<CString> names;
    for (const auto& entry : CurrentResourceModule().List(ResourceKind::Raw)) {
        if (!entry.name.empty() && entry.name.starts_with(prefix))
            names.emplace_back(entry.name);
    }
    return names;
}

std::string_view LoadSoundResource(UINT id)
{
    return CurrentResourceModule().Find(ResourceKind::Sound, id).value_or("");
}
