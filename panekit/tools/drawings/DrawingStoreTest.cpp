/*
 * Checks the stored text from outside, through the public functions of CDrawingStore: replacing
 * sections, writing and reading notes, the limit on drawings, and damaged input.
 */
#include "panekit/tools/drawings/DrawingStore.h"

#include "tests/support/Testing.h"

TEST_CASE("a symbol's section is replaced, added or removed, and no other is touched")
{
    // The symbols 1, 11 and 111 begin alike, so a search without the brackets would hit the wrong
    // section. C is the last section, which ends with the text and not at a bracket.
    struct {
        const char *symbol, *drawings, *store;
    } cases[] = {
        {"11", "w", "[1]x[11]w[C]z"},
        {"1", "", "[11]y[C]z"},
        {"C", "w", "[1]x[11]y[C]w"},
        {"111", "v", "[1]x[11]y[C]z[111]v"},
    };
    for (const auto& c : cases)
        CHECK(CDrawingStore::ReplaceDrawingSection(c.symbol, "[1]x[11]y[C]z", c.drawings) == c.store);
}

TEST_CASE("a symbol that a damaged store has twice is one symbol")
{
    const CString store = "[A]1[B]2[A]3";
    CHECK(CDrawingStore::ParseDrawingSection("A", store).size() == 2);
    // The new section takes the place of the first old one, and the second disappears.
    CHECK(CDrawingStore::ReplaceDrawingSection("A", store, "4") == "[A]4[B]2");
    CHECK(CDrawingStore::ReplaceDrawingSection("A", store, "") == "[B]2");
}

TEST_CASE("notes come back as they were written")
{
    // The texts cover the store's own separators, a line break, and characters outside Big5.
    // Storing each note twice shows that none of them breaks the list.
    for (const char* text : {"", "a:b|c[d]?#;", "突破\n頸線", "简体 😀"}) {
        ToolData note;
        note.ToolID = Tool::Note;
        note.Points[1] = {20240612, 93000, -12.5, 7};
        note.Note = {NoteInfo::Italic, NoteInfo::Right, RGB(1, 2, 3), text, 20};
        const CString store = "[A]" + CDrawingStore::JoinDrawings({note, note});
        CHECK(CDrawingStore::ParseDrawingSection("A", store) == std::vector{note, note});
    }
    // Reads a fixed text, so that a change made alike to writing and reading can't go unnoticed.
    CHECK(CDrawingStore::ParseDrawing("19:2:8:0::-1:0?0?255?pKSk5Q==?12").Note.Text == "中文");
}

TEST_CASE("of a symbol's drawings no more are read than a chart can draw at each trade")
{
    const CString store = "[A]" + Join(std::vector<CString>(100'000, "1"), "|");
    CHECK(CDrawingStore::ParseDrawingSection("A", store).size() == CDrawingStore::MAX_DRAWINGS);
}

TEST_CASE("a damaged drawing keeps what is sound, and those behind it are still read")
{
    // The first point lacks its bar index and gets -1, the second has one field and stays at its
    // defaults, and nan becomes 0. The empty drawing between the two bars is skipped.
    const auto drawings = CDrawingStore::ParseDrawingSection("A", "[A]1:2:8:0:20240102#0#5.5;7;1#2#nan#3:-1:2||3[B]4");
    REQUIRE(drawings.size() == 2);
    CHECK(drawings[0].Points == std::array<ToolPoint, 3>{{{20240102, 0, 5.5, -1}, {}, {1, 2, 0, 3}}});
    CHECK(drawings[0].Style == StyleInfo{.LineStyle = PS_DOT});
    CHECK(drawings[1].ToolID == Tool::Horizontal);
}
