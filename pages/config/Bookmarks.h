// The user's bookmarks, in BookMark.xml of the user's data folder: bars that hold bookmarks and folders of bookmarks.
#pragma once

#include "platform/core/Result.h"

#include <vector>

// A bookmark or, when url is empty, a folder of bookmarks or a whole bar.
struct CBookmark {
    static constexpr int MAX_BARS = 20;
    static constexpr int MAX_CHILDREN = 30;     // the most entries of one bar or folder
    static constexpr int MAX_FOLDER_LEVEL = 3;  // folders that lie directly on a bar have level 1
    static constexpr int MAX_NAME_LENGTH = 61;  // the longest name, in bytes of Big5

    CString name;
    CString url{};
    std::vector<CBookmark> children{};

    bool IsFolder() const { return url.empty(); }
    bool HasBookmark(cstr bookmarkName) const;  // searches the folders, too

    bool operator==(const CBookmark&) const = default;
};

using BookmarkModel = std::vector<CBookmark>;

constexpr UINT IDS_TOO_MANY_BARS = 62925;        // 書籤工具列組數目前已達上限20組
constexpr UINT IDS_TOO_MANY_BOOKMARKS = 62926;   // 書籤個數已達上限30個
constexpr UINT IDS_BOOKMARK_NAME_TAKEN = 62927;  // 書籤工具列的名稱不能重複
constexpr UINT IDS_BOOKMARKS_NOT_SAVED = 62928;  // 書籤保存失敗
constexpr UINT IDS_FOLDERS_TOO_DEEP = 62995;     // 資料夾最多只能3層

// Loads the user's bookmarks. A user who has no file yet gets the configured ones and some empty bars. A damaged file
// is kept aside.
BookmarkModel LoadBookmarkModel();
Result<> SaveBookmarkModel(const BookmarkModel& bars);

// True when another bookmark (or another folder) has the same name. Ignores upper and lower case.
bool IsBookmarkNameTaken(const std::vector<CBookmark>& siblings, cstr name, bool isFolder,
                         const CBookmark* except = nullptr);
// Appends "(1)", "(2)" ... to a name that is taken.
CString MakeUniqueBookmarkName(cstr name, const std::function<bool(cstr)>& isTaken);
// Replaces "&", which a button would take for the mark of an access key.
CString AsBookmarkName(CString name);

// Returns a caption that fits on a button: eight Chinese characters, or sixteen Latin ones.
CString ShortBookmarkCaption(cstr name);
