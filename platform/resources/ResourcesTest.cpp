/*
 * Checks the real modules through the loaders that the program uses: texts in both languages,
 * refusal of damaged files, derived colours, and the layout of menus, tool bars and dialogs. The
 * module in force is shared by the whole process, so a case that calls Use must end with
 * traditional Chinese. The other cases rely on that and do not choose a language themselves.
 */
#include "platform/resources/Resources.h"

#include "platform/resources/DialogTemplate.h"
#include "platform/resources/MenuTemplate.h"
#include "platform/resources/PictureResource.h"
#include "platform/resources/ResourceModule.h"
#include "platform/resources/StyleColors.h"
#include "tests/support/Testing.h"

#include <pugixml.hpp>

namespace {

// The default language comes last, so that it is in force for later tests.
constexpr Language LANGUAGES[] = {Language::SimplifiedChinese, Language::TraditionalChinese};

// A failure ends the test case, so later checks never run against the wrong language.
void Use(Language language)
{
    CString error;
    REQUIRE_MESSAGE(LoadResourceModule(language, error), error);
}

}  // namespace

TEST_CASE("texts come in the language that was loaded")
{
    CHECK(LoadString(43526) == "不可再增加，已存在五個副圖！");
    CHECK(LoadString(37378) == "報 價 資 訊 連 線 中 . . .   ");
    CHECK(LoadString(37181) == "相關應用程式仍在執行中\n確定關閉?");
    CHECK(LoadString(1) == "");
    // Taken before the switch and looked at again after it, to show that old views survive. The
    // name is in lower case here and in upper case below, and must find the same file.
    const std::string_view traditionalConfiguration = LoadRawResource("pelmkorvan.xml");

    Use(Language::SimplifiedChinese);
    CHECK(LoadString(43526) == "不可再增加，已存在五个副图！");
    CHECK(LoadString(37151) == "期权");
    CHECK(LoadString(60108) == "CN");
    CHECK(LoadDialogTemplate(355)->caption == "网络设置");
    CHECK(LoadMenuTemplate(2)->front().text == "文件(&F)");
    // The label is translated, but the address keeps its traditional characters.
    CHECK(CString(LoadRawResource("PELMKORVAN.XML"))
              .Contains(R"(Text="大盘综合" Url="page://[PELM.RCFILE]\大盤綜合看盤")"));
    // The simplified module is in force by now, yet the earlier view still shows the traditional
    // text.
    CHECK(CString(traditionalConfiguration).Contains(R"(Text="大盤綜合")"));
    // 選擇權 turns into 期权, three characters into two, which only the word list can do. The markup
    // around it must come through unchanged.
    CHECK(TranslateText("<a b=\"選擇權帳務\">看多") == "<a b=\"期权账务\">看多");

    // Restores the default for later cases. This module has no word list, so TranslateText returns
    // its input.
    Use(Language::TraditionalChinese);
    CHECK(LoadString(60108) == "TW");
    CHECK(TranslateText("選擇權帳務") == "選擇權帳務");
}

TEST_CASE("a missing line of a command's string repeats the one before")
{
    const CommandTexts texts = LoadCommandTexts(6445);
    CHECK(texts.prompt == "把程式最小化");
    CHECK(texts.toolTip == "最小化");
    CHECK(texts.caption == "最小化");
}

TEST_CASE("a damaged module is refused with the name of its file")
{
    const std::string whole = *ReadFile(ProgramFolder() / "resources/velVersion.zh-TW.res");
    std::string flipped = whole;
    // One changed bit leaves length and signature as they were, so only the checksum can notice
    // it.
    flipped[whole.size() / 2] ^= 1;

    const CFreshDataFolder folder;
    const Path file = folder / "module.res";
    CString error;
    // The folder is new and the file not yet written, which gives the message for an unreadable
    // file and not the one for a damaged file.
    CHECK_FALSE(CResourceModule::Read(file, error));
    CHECK(error.Contains("無法讀取"));

    // In turn: shorter than the header, last byte missing, one bit changed, and a wrong first
    // letter in the signature.
    for (const std::string& bytes :
         {std::string(), whole.substr(0, whole.size() - 1), flipped, "x" + whole.substr(1)}) {
        REQUIRE(WriteFileAtomically(file, bytes));
        // Read sets `error` only on failure, so it is emptied to make sure that the message
        // belongs to this round.
        error.Empty();
        CHECK_FALSE(CResourceModule::Read(file, error));
        CHECK(error.Contains("已損壞"));
        CHECK(error.Contains(file.string()));
    }
}

TEST_CASE("every XML text parses")
{
    for (const Language language : LANGUAGES) {
        Use(language);
        for (const auto& entry : CurrentResourceModule().List(ResourceKind::Raw)) {
            // Raw entries include files that are not XML, such as the list of simplified
            // characters.
            if (!entry.data.starts_with("<?xml"))
                continue;
            INFO(entry.id, entry.name);
            // The data is a view without a closing zero, so its size must be passed along.
            CHECK(pugi::xml_document().load_buffer(entry.data.data(), entry.data.size()));
        }
    }
}

TEST_CASE("colours are derived from the tokens of their style")
{
    pugi::xml_document sets;
    // load_string needs a closing zero, which the view does not promise; hence the copy into a
    // CString.
    REQUIRE(sets.load_string(CString(LoadRawResource(141)).c_str()));
    // Each row names a colour by its number and style and gives the value expected there. `rule`
    // appears only in the message of a failure.
    const struct {
        const char* rule;
        int number, style;
        COLORREF color;
    } cases[] = {
        {"a token", 28, 4, RGB(221, 54, 68)},
        {"mix", 7, 0, RGB(0x28, 0x62, 0x8C)},
        {"fit on black", 308, 3, RGB(0x00, 0x8C, 0x3A)},
        {"fit on white", 145, 2, RGB(0x4E, 0x8D, 0xDB)},
    };
    for (const auto& c : cases) {
        INFO(c.rule);
        // When nothing matches, pugixml returns an empty node whose attributes read as 0. That
        // makes black, which no row expects, so a missing colour fails too.
        const auto node =
            sets.select_node(fmt::format("/Result/Colorset[@style={}]/color[@ID={}]", c.style, c.number).c_str())
                .node();
        CHECK(RGB(node.attribute("R").as_int(), node.attribute("G").as_int(), node.attribute("B").as_int()) == c.color);
    }
    CHECK(LoadStyleTokens(1).limitInk == RGB(225, 244, 253));
    // Style 9 does not exist and must give the colours of style 0.
    CHECK(LoadStyleTokens(9).accent == LoadStyleTokens(0).accent);
    CHECK(LoadTableColor(ColorTable::Trade, 0, 1) == RGB(0xD6, 0, 0));
    // A number without a row gives no value, not black.
    CHECK_FALSE(LoadTableColor(ColorTable::Kit, 1, 0));
}

TEST_CASE("the K-line menu keeps the positions that its pane counts on")
{
    // The context menu is the first sub-menu of the resource. at() throws when a position is gone,
    // so a shortened menu fails here instead of reading past its end.
    const auto items = LoadMenuTemplate(8580).value().at(0).items;
    // Positions count from 0 and include separators, so an item inserted or removed higher up
    // shifts all of these.
    CHECK(items.at(3).kind == MenuItemTemplate::Kind::Popup);
    CHECK(items.at(6).kind == MenuItemTemplate::Kind::Separator);
    CHECK(items.at(8).id == 8994);
    CHECK(items.at(17).items.at(0).id == 8560);
}

TEST_CASE("every button of a tool bar has an icon and a tool tip")
{
    // 0 is a separator. The other numbers are exempt from the checks for an icon and a tool tip.
    const std::set<UINT> madeByTheirWindow = {0, 8434, 8435, 8437, 25271, 25284, 25341, 58112, 58116};
    for (const auto& bar : CurrentResourceModule().List(ResourceKind::ToolBar)) {
        const std::vector<UINT> commands = LoadToolBarTemplate(bar.id).value();
        for (const UINT command : commands) {
            if (madeByTheirWindow.contains(command))
                continue;
            INFO("command ", command);
            // A missing icon becomes an empty picture of width 0 and fails the comparison.
            CHECK(LoadIconResource(command, 20).value_or(PictureResource{}).width == 20);
            // A string of one line passes, because its tool tip repeats the prompt.
            CHECK_FALSE(LoadCommandTexts(command).toolTip.IsEmpty());
        }
    }
}

TEST_CASE("no control of a dialog lies outside it or on another")
{
    // Hidden controls may share their place with others, and a group is drawn around the controls
    // it holds.
    const auto isShown = [](const DialogControl& c) {
        return !c.Has(ControlFlag::Hidden) && c.kind != ControlKind::Group;
    };
    const auto overlap = [](const DialogControl& a, const DialogControl& b) {
        // Edges that touch do not overlap: a control at 10 with width 50 ends at 60, and the next
        // may begin at 60.
        return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
    };
    for (const UINT id : ListDialogTemplates()) {
        const DialogTemplate dialog = LoadDialogTemplate(id).value();
        for (const DialogControl& control : dialog.controls) {
            INFO("dialog ", id, ", control ", control.id, " ", control.text);
            CHECK(control.x + control.width <= dialog.width);
            CHECK(control.y + control.height <= dialog.height);
            // Controls are told apart by address, not by id, so two with the same id are still
            // compared. Hidden ones are exempt here but not from the bounds above.
            CHECK(std::ranges::none_of(dialog.controls, [&](const DialogControl& other) {
                return &other != &control && isShown(control) && isShown(other) && overlap(control, other);
            }));
        }
    }
}
