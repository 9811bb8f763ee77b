#include "simulator/content/cloud/CloudShelf.h"

#include "platform/core/Calendar.h"
#include "simulator/control/ServiceContext.h"

namespace {
constexpr std::size_t copiesKept = 10;

int NumberOf(cstr tag)
{
    return ToInt(tag.Mid(tag.rfind('-') + 1));
}
}  // namespace

CCloudShelf::CCloudShelf(ServiceContext& context)
    : m_folder(context.folder / "cloud")
    , m_clock(context.clock)
{
    context.commands.Add("cloud fail", [this](const CCommandArguments& arguments) {
        const auto times = arguments.Count() == 0 ? std::optional(1) : arguments.Integer(0, 0, 1000);
        if (!times)
            return CommandAnswer::Error("usage: cloud fail [N]");
        m_faults = *times;
        return CommandAnswer::Ok();
    });
}

std::optional<CCloudShelf::Copy> CCloudShelf::Get(cstr user, int fileType, cstr tag) const
{
    const std::vector<CString> tags = History(user, fileType);
    const auto wanted = tag.empty() ? tags.begin() : std::ranges::find(tags, tag);
    if (wanted == tags.end())
        return std::nullopt;
    const Result<std::string> content = ReadFile(FolderOf(user, fileType) / wanted->c_str());
    return content ? std::optional(Copy{*wanted, *content}) : std::nullopt;
}

std::vector<CString> CCloudShelf::History(cstr user, int fileType) const
{
    std::vector<CString> tags;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(FolderOf(user, fileType), none))
        tags.emplace_back(entry.path().filename().string());
    std::erase_if(tags, [](cstr tag) { return tag.empty() || !std::isdigit(static_cast<unsigned char>(tag[0])); });
    std::ranges::sort(tags, std::greater(), NumberOf);
    return tags;
}

CCloudShelf::Outcome CCloudShelf::Put(cstr user, int fileType, cstr knownTag, std::string_view content, CString& newTag)
{
    const std::scoped_lock lock(m_writing);
    const Path folder = FolderOf(user, fileType);
    const std::vector<CString> tags = History(user, fileType);
    if (knownTag != (tags.empty() ? CString() : tags.front()))
        return Outcome::Changed;

    // The number at the end of a tag always rises, even when two copies come in one second or the clock was set back.
    newTag =
        fmt::format("{}-{:04}", m_clock.Now().Format("%Y%m%d-%H%M%S"), tags.empty() ? 1 : NumberOf(tags.front()) + 1);
    if (!WriteFileAtomically(folder / newTag.c_str(), content))
        return Outcome::Failed;
    for (std::size_t old = copiesKept - 1; old < tags.size(); ++old) {
        std::error_code ignored;
        std::filesystem::remove(folder / tags[old].c_str(), ignored);
    }
    return Outcome::Stored;
}

Path CCloudShelf::FolderOf(cstr user, int fileType) const
{
    const CString name = ToLower(user);
    return IsPlainFileName(name) ? m_folder / name.c_str() / std::to_string(fileType) : m_folder / "none";
}
