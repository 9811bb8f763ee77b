#include "pages/config/Bookmarks.h"

#include "app/settings/Config.h"
#include "platform/settings/FileProblems.h"
#include "tests/support/Testing.h"

namespace {

Path BookmarkFile()
{
    return GetConfig().GetUserDataFolder() / "BookMark.xml";
}

}  // namespace

TEST_CASE("bookmarks come back as they were saved, whatever their names and addresses hold")
{
    const CFreshDataFolder data;
    const BookmarkModel bars{
        {"<甲> & 'b'",
         "",
         {{"folder", "", {{"\"q\"", "http://a/?x=1&amp;y=\"<2>\"'"}}}, {"＆", "page://[PELM.RCFILE]\\頁"}}},
        {"empty"}};
    REQUIRE(SaveBookmarkModel(bars));
    CHECK(LoadBookmarkModel() == bars);
}

TEST_CASE("a bookmark file of any writer is read; what has no name or address is left out")
{
    const CFreshDataFolder data;
    REQUIRE(WriteFileAtomically(BookmarkFile(), R"(<BOOKMARK><!-- --><CATEGORY Name="one">text
      <item Text='once' Url='http://a/?b&amp;c'/><ITEM Text='twice' Url='http://a/?b&amp;amp;c&amp;quot;'/>
      <ITEM Text='' Url='a'/><ITEM Text='a'/><Folder><ITEM Text='a' Url='a'/></Folder></CATEGORY></BOOKMARK>)"));
    CHECK(LoadBookmarkModel() == BookmarkModel{{"one", "", {{"once", "http://a/?b&c"}, {"twice", "http://a/?b&c\""}}}});
}

TEST_CASE("a file that holds no bookmarks is kept aside, and the first bars come back")
{
    const CFreshDataFolder data;
    const char* const bad[] = {"<BOOKMARK><CATEGORY", "<Page/>", ""};
    for (const char* bytes : bad) {
        REQUIRE(WriteFileAtomically(BookmarkFile(), bytes));
        CHECK(LoadBookmarkModel().size() == 5);
        const std::vector<FileProblem> problems = TakeFileProblems();
        REQUIRE(problems.size() == 1);
        CHECK(ReadFile(problems.front().file).value_or("?") == bytes);
    }
}

TEST_CASE("a caption is cut behind eight Chinese or sixteen Latin characters")
{
    const std::pair<const char*, const char*> cases[] = {
        {"一二三四五六七八九十", "一二三四五六七八..."},
        {"abcdefghijklmnopqrst", "abcdefghijklmnop..."},
        {"abcdefghijklmnop", "abcdefghijklmnop"},
        {"a一二三四五六七八九", "a一二三四五六七八..."},
    };
    for (const auto& [name, caption] : cases)
        CHECK(ShortBookmarkCaption(name) == caption);
}
