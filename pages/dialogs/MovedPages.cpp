/*
 * Rewrites stored addresses after a page or a folder of pages got a new path. FollowMovedPages
 * builds one PageMove and applies it to the open windows' CFollowedUrl objects and then to each
 * stored collection, most of which are saved only if something in them changed. It has to run
 * after the move on disk, since it looks at the new path to learn whether it is a folder.
 */
#include "pages/dialogs/MovedPages.h"

#include "app/UrlMacros.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/log/Log.h"
#include "pages/config/Bookmarks.h"
#include "pages/config/CommonPages.h"
#include "pages/config/PageNoTable.h"
#include "pages/config/PlayLists.h"
#include "pages/model/PageFile.h"

namespace fs = std::filesystem;

namespace {

struct PageMove {
    CString from, to;

    bool ApplyTo(CString& url) const
    {
        // Stored addresses may contain macros while from and to are full paths, so the comparison
        // needs the expanded form.
        CString moved = ExpandUrlMacros(url);
        if (moved.Replace(from, to) == 0)
            return false;
        // An address keeps its style: one with macros gets them again, a plain one stays plain.
        url = url.Contains("[PELM.") ? MacroizeUrl(moved) : moved;
        return true;
    }

    template <class Items>
    bool ApplyToAll(Items& items) const
    {
        // Counts instead of asking for any match, because that would stop at the first hit and
        // leave the later items with their old addresses.
        return std::ranges::count_if(items, [this](auto& item) { return ApplyTo(item.url); }) > 0;
    }

    bool ApplyToBookmarks(std::vector<CBookmark>& bookmarks) const
    {
        bool hasMoved = ApplyToAll(bookmarks);
        // The call stands on the right of |=, which doesn't short-circuit, so subfolders are
        // visited even after a hit.
        for (CBookmark& folder : bookmarks)
            hasMoved |= ApplyToBookmarks(folder.children);
        return hasMoved;
    }

    void ApplyToLinks(const Path& folder) const
    {
        std::error_code ignored;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, ignored)) {
            const Result<CString> stored = GetDocOriUrlFromFile(entry.path().string());
            CString url = stored ? *stored : CString();
            // ApplyTo must come first, since it changes the url that Parse then reads.
            if (CPageUrl moved; ApplyTo(url) && moved.Parse(url))
                std::ignore = SaveLinkFile(entry.path(), moved);
        }
    }
};

// Holds addresses of objects owned elsewhere. They enter in their constructor and leave in their
// destructor, so no entry outlives its object.
std::set<CFollowedUrl*> s_followedUrls;

}  // namespace

CFollowedUrl::CFollowedUrl(cstr url)
    : url(url)
{
    s_followedUrls.insert(this);
}

CFollowedUrl::~CFollowedUrl()
{
    s_followedUrls.erase(this);
}

void FollowMovedPages(const Path& from, const Path& to)
{
    std::error_code ignored;
    const bool isFolder = fs::is_directory(to, ignored);
    // The separator at the end keeps a folder's name from matching the start of another: moving
    // "sub" must not touch "sub2/a.velp".
    const PageMove move =
        isFolder ? PageMove{(from / "").string(), (to / "").string()} : PageMove{from.string(), to.string()};

    for (CFollowedUrl* const followed : s_followedUrls)
        move.ApplyTo(followed->url);
    if (BookmarkModel bars = LoadBookmarkModel(); move.ApplyToBookmarks(bars)) {
        if (const Result<> saved = SaveBookmarkModel(bars); !saved)
            MainLog().Error("FollowMovedPages: {}", saved.error().detail);
    }
    if (CommonPages pages = LoadCommonPages(); move.ApplyToAll(pages))
        SaveCommonPages(pages);
    std::vector<CPlayList> lists = LoadPlayLists();
    bool hasMovedItems = false;
    for (CPlayItem& item : lists | std::views::transform(&CPlayList::items) | std::views::join) {
        if (!move.ApplyTo(item.url))
            continue;
        hasMovedItems = true;
        // A renamed page gives its item the new name, so renamed.velp becomes "renamed". Moving a
        // folder leaves the names of its pages as they are.
        if (!isFolder)
            item.name = to.stem().string();
    }
    if (hasMovedItems)
        std::ignore = SavePlayLists(lists);
    for (const Path& folder : {GetConfig().GetFavoriteFolder(), GetConfig().GetRecentFolder()})
        move.ApplyToLinks(folder);

    CPageNoTable& numbers = GetPageNoTable();
    bool hasMoved = false;
    for (int number = CPageNoTable::FIRST_USER_NUMBER; number <= CPageNoTable::LAST_NUMBER; ++number) {
        // A number without a user entry gives an empty address, in which there is nothing to
        // replace.
        CString url = numbers.HasUserEntry(number) ? numbers.GetEntry(number)->url : CString();
        if (move.ApplyTo(url)) {
            numbers.SetUserEntry(number, url);
            hasMoved = true;
        }
    }
    if (hasMoved)
        numbers.Save();

    CSysParam& parameters = GetSysParam();
    const auto addresses = [&] {
        return std::tuple(parameters.CustomPage0, parameters.CustomPage1, parameters.HomePageUrl);
    };
    // A copy of the three addresses, needed to find out whether the call below changed one.
    const auto before = addresses();
    parameters.RelocateFolderPaths(move.from.c_str(), move.to.c_str());
    if (addresses() != before)
        parameters.Save();
}
