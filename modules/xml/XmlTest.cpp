/*
 * Tests how XML documents are read, refused and saved, and how a settings table carries a struct
 * to attributes and back. The settings tests share Sample, its table and SetOf, which wraps the
 * root of a document as an attribute set. Tests that write files work in a fresh data folder.
 */
#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"
#include "platform/settings/FileProblems.h"
#include "tests/support/Testing.h"

namespace {

// Settings of several types. The defaulted comparison covers each field, so one CHECK shows
// whether a whole round trip succeeded.
struct Sample {
    int chart = 1;
    bool locked = false;
    CString symbol = "TSE.TW";
    CRect rect;
    std::vector<CString> names;
    bool operator==(const Sample&) const = default;
};

// Chart must be present, and a value outside 1 to 5 becomes the default. Locked is written only
// when it differs from its default.
const SettingsTable<Sample> sampleSettings{
    {"Chart", &Sample::chart, Required, Range{1, 5}},
    {"Locked", &Sample::locked, Optional, WriteIfChanged},
    {"Symbol", &Sample::symbol},
    {"Rect", &Sample::rect},
    {"Names", &Sample::names},
};

// Writing works although the document is const, because pugi nodes are handles and GetRoot()
// returns one that can be changed. The document must outlive the set.
std::unique_ptr<IAttrSet> SetOf(const CXmlDoc& doc, CXmlAttrSet::Access access = CXmlAttrSet::Access::Write)
{
    return CXmlAttrSet::Create(doc.GetRoot(), access);
}

}  // namespace

TEST_CASE("documents are read in their declared encoding")
{
    // Four ways to the same text: two declared encodings, one of them in capitals; no declaration
    // and invalid UTF-8, hence Big5; and a byte order mark with the text in a child element.
    const char* const files[] = {
        "<?xml version='1.0' encoding='big5' ?><a n='\xA4\xA4'/>",
        "<?xml version='1.0' encoding='GB2312' ?><a n='\xD6\xD0'/>",
        "<a n='\xA4\xA4'/>",
        "\xEF\xBB\xBF<a><n>中</n></a>",
    };
    for (const char* bytes : files) {
        CXmlDoc doc;
        REQUIRE(doc.LoadStringA(bytes));
        CHECK(CXmlUtil::GetValue(doc.GetRoot(), "n") == "中");
    }
}

TEST_CASE("a broken or bottomless document leaves no root")
{
    CString opening, closing;
    for (int i = 0; i < 100'000; ++i)
        opening += "<a>", closing += "</a>";
    // An empty text, crossed tags, and 100,000 levels against the 200 allowed. LoadString does not
    // count tags, so it is the depth limit that must stop the last one.
    for (const CString& text : {CString(), CString("<a><b></a>"), CString(opening + closing)}) {
        CXmlDoc doc;
        CHECK(!doc.LoadString(text));
        CHECK(!doc.GetRoot());
    }
}

// Large files must be refused quickly, because the window is blocked while a file is read.
TEST_CASE("a file that no user can have made is refused before it is read through")
{
    const CFreshDataFolder folder;
    const Path file = folder / "wrong.xml";
    REQUIRE(WriteFileAtomically(file, "<A/>"));
    CHECK(CXmlDoc().LoadFile(file));
    // Spaces after the root are valid XML, so only the size can be the reason: 50 MiB against a
    // limit of 16.
    REQUIRE(WriteFileAtomically(file, "<A/>" + std::string(50 << 20, ' ')));
    CHECK_FALSE(CXmlDoc().LoadFile(file));

    const auto many = [](int count, cstr part) { return Join(std::vector<CString>(count, part), " "); };
    // With the two tags of A this makes 50,002 "<", just over 50,000. The next case has 500,002
    // quotes, just over 500,000.
    CHECK_FALSE(CXmlDoc().LoadStringA("<A>" + many(CXmlDoc::MOST_TAGS, "<b/>") + "</A>"));
    CHECK_FALSE(CXmlDoc().LoadStringA("<A " + many(CXmlDoc::MOST_ATTRIBUTES + 1, "b=''") + "/>"));
    const std::string own = "<A>" + many(CXmlDoc::MOST_TAGS, "<b c=\"1\"/>") + "</A>";
    REQUIRE(WriteFileAtomically(file, own));
    CHECK(CXmlDoc().LoadSettingsFile(file));  // the user's own files may have more parts than others
}

TEST_CASE("settings come back from a file as they were saved")
{
    const CFreshDataFolder data;
    // The values include what must be escaped: quotes, a line break, "<" and a character that Big5
    // lacks.
    const Sample saved{4, true, "简\"許\"\n<", {1, 2, 3, 4}, {"a|b", "c"}};
    CXmlDoc doc("Page");
    // With write access a missing keyed child is created. With read access it gives null, as the
    // check for index 2 shows.
    sampleSettings.Save(saved, *SetOf(doc)->GetKeyedChild("Mode", "Index", 1));
    REQUIRE(doc.SaveSettingsFile(data / "def.xml"));

    REQUIRE(doc.LoadSettingsFile(data / "def.xml"));
    const auto page = SetOf(doc, CXmlAttrSet::Access::Read);
    CHECK(!page->GetKeyedChild("Mode", "Index", 2));
    Sample loaded;
    CHECK(sampleSettings.Load(loaded, *page->GetKeyedChild("Mode", "Index", 1)));
    CHECK(loaded == saved);
}

TEST_CASE("a file that could not be read again is not written over one that can")
{
    const CFreshDataFolder data;
    const Path file = data / "Lists.xml";
    REQUIRE(CXmlDoc("Sound").SaveSettingsFile(file));
    CXmlDoc large("Lists");
    // 4,194,304 characters of four bytes each reach the limit of 16 MiB exactly; the declaration
    // and the tags take the file over it.
    large.GetRoot().text() = std::string(CXmlDoc::MOST_FILE_BYTES / 4, '>').c_str();  // written as "&gt;"
    CHECK_FALSE(large.SaveSettingsFile(file));
    CHECK_FALSE(large.SaveFile(file));
    // The refused settings file stays listed as unwritten, and a retry fails again. There is one
    // problem for two refused saves, because SaveFile only returns its error.
    CHECK(RetryUnwrittenFiles() == std::vector{file});
    CHECK(TakeFileProblems().size() == 1);
    CXmlDoc loaded;
    CHECK(loaded.LoadSettingsFile(file));
    CHECK(loaded.GetRootNodeName() == "Sound");
    // The list of unwritten files outlives this test, so the entry must be removed before other
    // tests run.
    ForgetUnwrittenFile(file);
}

TEST_CASE("wild settings get their defaults and unknown ones survive a save")
{
    CXmlDoc old;
    // Chart is out of range, Rect has two numbers instead of four, and Later and Extra are unknown
    // to the table.
    REQUIRE(old.LoadString("<Mode Chart='9' Rect='1,2' Symbol='2330.TW' Later='x'><Extra/></Mode>"));
    // Starts with chart 3 to show that a bad value gives the default 1 and does not leave the old
    // value.
    Sample sample{3};
    CHECK(sampleSettings.Load(sample, *SetOf(old)));
    CHECK(sample == Sample{.symbol = "2330.TW"});

    const CXmlDoc saved("Mode");
    // Copies the old element with its unknown parts first; Save then overwrites the known
    // attributes in it.
    REQUIRE(SetOf(saved)->SetXml(SetOf(old)->GetXml()));
    sampleSettings.Save(sample, *SetOf(saved));
    CHECK(saved.GetRoot().select_node("self::*[@Later='x' and @Chart='1' and not(@Locked)]/Extra"));

    // Chart is required, so an element without it cannot be loaded.
    CHECK(!sampleSettings.Load(sample, *SetOf(CXmlDoc("Mode"))));
}

TEST_CASE("a counted list must match its count")
{
    CUIntArray2 colors;
    CHECK(colors.FromString("2,255,-1"));
    CHECK(colors.ToString() == "2,255,-1");
    // Announces three values but has two. The array is then emptied and does not keep its former
    // contents.
    CHECK(!colors.FromString("3,255,-1"));
    CHECK(colors.ToString() == "0");
}

TEST_CASE("an attribute that is missing or no number leaves the preset")
{
    CXmlDoc doc;
    REQUIRE(doc.LoadString(R"(<A n="7" t="x" e=""/>)"));
    int number = 1;
    CString text = "preset";
    CHECK_FALSE(CXmlUtil::GetAttr(doc.GetRoot(), "t", number));
    CHECK_FALSE(CXmlUtil::GetAttr(doc.GetRoot(), "none", text));
    CHECK((number == 1 && text == "preset"));
    CHECK(CXmlUtil::GetAttr(doc.GetRoot(), "n", number));
    CHECK(CXmlUtil::GetAttr(doc.GetRoot(), "e", text));
    CHECK((number == 7 && text.empty()));
}
