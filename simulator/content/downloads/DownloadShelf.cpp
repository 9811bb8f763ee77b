#include "simulator/content/downloads/DownloadShelf.h"

#include "platform/core/Files.h"
#include "platform/resources/Resources.h"
#include "simulator/content/downloads/Installers.h"
#include "simulator/control/ServiceContext.h"

#include <pugixml.hpp>
#include <sstream>
#include <sys/stat.h>

namespace {

constexpr const char* program = "PELMKORVAN";
// Key and version of the companion program, as in the broker's configuration.
constexpr const char *companion = "PELMUS", *companionVersion = "1.0";
constexpr const char* configurationFile = "PELMKORVAN.XML";
constexpr const char* forcedVersion = "9.0";
constexpr const char* language = "TW";
constexpr std::size_t longestKey = 11, longestVersion = 7;  // longest that the client can store, in characters

// OpenKey returns the key that signs files. It is created at the first start, and exists only in `file`: no key comes
// with the program.
std::optional<CFileKey> OpenKey(const Path& file)
{
    if (FileExists(file))
        return CFileKey::FromPrivatePem(ReadFile(file).value_or({}));
    std::optional<CFileKey> key = CFileKey::Make();
    return key && WriteFileAtomically(file, key->ToPrivatePem()) ? key : std::nullopt;
}

Path KeyFile(const ServiceContext& context)
{
    return context.folder / "downloads.pem";
}

std::time_t TimeOfFile(const Path& file)
{
    struct stat facts {};
    return stat(file.c_str(), &facts) == 0 ? facts.st_mtime : 0;
}

// True for a word that may name a file or folder. Keys and versions of components do.
bool IsPlainWord(std::string_view word, std::size_t longest)
{
    return !word.empty() && word.size() <= longest && word.front() != '.'
           && std::ranges::all_of(word, [](unsigned char letter) { return letter == '.' || std::isalnum(letter); });
}

CString InstallerName(cstr key, cstr version)
{
    return key + "-" + version + ".run";
}

CString PackageName(cstr key, cstr version)
{
    return key + "-" + version + ".deb";
}

// The program's own menus with one entry more, so that a tester can see the new configuration arrive.
std::string MakeConfiguration()
{
    CString text = LoadRawResource(configurationFile);
    const CString end = "</Menu>";
    const CString news = R"(  <MenuItem Text="最新消息" Url="http://[PELM.HTMLSERVER]/notices" Desc="最新消息"/>
    )";
    if (const int at = text.Find(end); at >= 0)
        text.insert(at, news);
    return text;
}

}  // namespace

CDownloadShelf::CDownloadShelf(ServiceContext& context)
    : m_key(OpenKey(KeyFile(context)))
    , m_fileTime(TimeOfFile(KeyFile(context)))
{
    if (!m_key)
        context.settings.Complain("no key to sign downloads with");
    AddCommands(context);
}

std::vector<UpdateGroup> CDownloadShelf::Versions(cstr host) const
{
    std::vector<UpdateGroup> groups;
    for (const auto& [key, version] : m_state.Get().versions) {
        groups.push_back({key,
                          {{language, version, "http://" + host + "/download/" + InstallerName(key, version),
                            key + " " + version}}});
    }
    return groups;
}

std::vector<UpdateGroup> CDownloadShelf::Configurations(cstr host) const
{
    const CString time = m_state.Get().configurationTime;
    if (time.empty())
        return {};
    return {{program, {{configurationFile, time, "http://" + host + "/download/" + configurationFile, ""}}}};
}

std::vector<UpdateGroup> CDownloadShelf::SystemMessages(cstr host, int afterSequence) const
{
    UpdateGroup news{"SysMsgUpdate", {}};
    for (const Message& message : m_state.Get().messages) {
        if (message.sequence > afterSequence)
            news.entries.push_back({message.title, fmt::format("{},{}", message.time, message.sequence),
                                    "http://" + host + "/notices", ""});
    }
    if (news.entries.empty())
        news.entries.push_back({"", "-1", "http://" + host + "/notices", ""});
    return {news};
}

std::vector<CDownloadShelf::Message> CDownloadShelf::Messages() const
{
    return m_state.Get().messages;
}

void CDownloadShelf::OfferForcedUpdate()
{
    m_state.With([](State& state) { state.versions.try_emplace(program, forcedVersion); });
}

std::string CDownloadShelf::ComponentList() const
{
    pugi::xml_document document;
    pugi::xml_node modules = document.append_child("Result").append_child("Modules");
    for (const auto& [key, version] : m_state.Get().components) {
        pugi::xml_node module = modules.append_child("Module");
        const std::pair<const char*, CString> attributes[] = {
            {"UnInstallKey", key},
            {"Version", version},
            {"MustRemove", "1"},
            {"Name", key},
            {"InstantInstall", "1"},
            {"Command", ""},
            {"Path", "http://[PELM.HTMLSERVER]/download/" + InstallerName(key, version)},
        };
        for (const auto& [name, value] : attributes)
            module.append_attribute(name) = value.c_str();
    }
    std::ostringstream text;
    document.save(text, "  ");
    return text.str();
}

std::vector<CString> CDownloadShelf::ComponentFiles() const
{
    std::vector<CString> names;
    for (const auto& [key, version] : m_state.Get().components)
        names.insert(names.end(), {InstallerName(key, version), PackageName(key, version)});
    return names;
}

std::string CDownloadShelf::MakeFile(cstr name) const
{
    const State state = m_state.Get();
    if (!m_key)
        return {};
    if (name == configurationFile && !state.configurationTime.empty())
        return m_key->SignFile(MakeConfiguration(), {configurationFile, state.configurationTime});
    if (name == InstallerName(companion, companionVersion)) {
        const std::string installer = MakeCompanionInstaller(companion, companionVersion);
        return installer.empty() ? std::string() : m_key->SignFile(installer, {companion, companionVersion});
    }
    for (const auto& [key, version] : state.components) {
        if (name == PackageName(key, version))
            return m_key->SignFile(MakePackage(key, version), {key, version});
    }
    for (const Offers* offers : {&state.versions, &state.components}) {
        for (const auto& [key, version] : *offers) {
            if (name == InstallerName(key, version))
                return m_key->SignFile(key == program ? MakeProgramInstaller(key, version)
                                                      : MakeComponentInstaller(key, version),
                                       {key, version});
        }
    }
    return {};
}

void CDownloadShelf::Tell(int type) const
{
    if (const auto listener = m_listener.Get())
        listener(type);
}

void CDownloadShelf::AddCommands(ServiceContext& context)
{
    CCommands& commands = context.commands;
    for (const auto& [word, offers] : {std::pair{"version", &State::versions}, {"component", &State::components}}) {
        commands.Add(word, [this, word, offers](const CCommandArguments& arguments) {
            const CString key = ToUpper(arguments.Word(0)), version = arguments.Word(1);
            if (arguments.Count() != 2 || !IsPlainWord(key, longestKey) || !IsPlainWord(version, longestVersion))
                return CommandAnswer::Error(fmt::format("usage: {} KEY VERSION", word));
            m_state.With([&](State& state) { (state.*offers)[key] = version; });
            if (offers == &State::versions)
                Tell(VelsNotify::Version);
            return CommandAnswer::Ok();
        });
    }
    commands.AddPlain("config", [this] {
        m_state.With([](State& state) { state.configurationTime = CTime::GetCurrentTime().Format("%Y%m%d%H%M%S"); });
        Tell(VelsNotify::Configuration);
        return CommandAnswer::Ok();
    });
    commands.Add("notice", [this, &context](const CCommandArguments& arguments) {
        if (arguments.Count() == 0)
            return CommandAnswer::Error("usage: notice TITLE");
        m_state.With([&](State& state) {
            // The sequence of a new message comes from the time: it must be higher than any that a client saw before a
            // restart.
            const int now = static_cast<int>(CTime::GetCurrentTime().GetTime());
            const int last = state.messages.empty() ? 0 : state.messages.back().sequence;
            state.messages.push_back(
                {std::max(now, last + 1), context.clock.Now().Format("%Y%m%d%H%M%S"), arguments.Rest(0)});
        });
        Tell(VelsNotify::SystemMessages);
        return CommandAnswer::Ok();
    });

    commands.Add("download cut", [this](const CCommandArguments& arguments) {
        const auto bytes = arguments.Integer(0, 0, std::numeric_limits<int>::max());
        if (!bytes || arguments.Count() != 1)
            return CommandAnswer::Error("usage: download cut BYTES");
        m_state.With([&](State& state) { state.nextFault = {.cutAfter = *bytes}; });
        return CommandAnswer::Ok();
    });
    commands.AddPlain("download spoil", [this] {
        m_state.With([](State& state) { state.nextFault = {.isSpoilt = true}; });
        return CommandAnswer::Ok();
    });
    commands.AddPlain("download whole", [this] {
        m_state.With([](State& state) { state.nextFault = {.ignoresRange = true}; });
        return CommandAnswer::Ok();
    });
}
