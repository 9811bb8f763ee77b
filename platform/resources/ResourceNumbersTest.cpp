// Checks the resource numbers that the project's sources name.
#include "platform/resources/ResourceModule.h"
#include "platform/resources/Resources.h"
#include "tests/support/Testing.h"

#include <regex>

namespace {

// The capitals at the start of a constant's name decide the kind of its resource. Constants with
// another prefix, such as IDC, are not checked.
const std::map<std::string, ResourceKind> KINDS_BY_PREFIX = {
    {"IDS", ResourceKind::String},    {"IDD", ResourceKind::Dialog},       {"IDM", ResourceKind::Menu},
    {"IDBAR", ResourceKind::ToolBar}, {"IDA", ResourceKind::Accelerators}, {"IDB", ResourceKind::Bitmap},
    {"IDI", ResourceKind::Icon},      {"IDCUR", ResourceKind::Cursor},     {"IDW", ResourceKind::Sound},
    {"IDR", ResourceKind::Raw},
};

// One constant found in a source. It owns its strings, so it outlives the text it was found in.
struct NamedNumber {
    std::string name;
    ResourceKind kind;
    UINT id;
    std::string comment;
};

std::vector<NamedNumber> NumbersNamedIn(std::string_view source)
{
    // The groups are the prefix, the rest of the name, the number and the comment. A comment is
    // taken only after a semicolon, so enumerators that end with a comma have an empty one. A
    // hexadecimal number does not match, as no separator follows its 0.
    static const std::regex constant(R"((ID[A-Z]+)(_\w+)? = (\d+)(?:; *// ([^\n]*)|[;, \n]))");
    std::vector<NamedNumber> numbers;
    // The plain search finds the candidates, and match_continuous ties the expression to that
    // place. Without it the expression would run on to a later constant and report that one
    // several times.
    for (auto at = source.find(" ID"); at != source.npos; at = source.find(" ID", at + 1)) {
        std::cmatch match;
        if (!std::regex_search(source.begin() + at + 1, source.end(), match, constant,
                               std::regex_constants::match_continuous))
            continue;
        const auto kind = KINDS_BY_PREFIX.find(match[1]);
        // A name that ends with _BASE is left out, so its number need not exist as a resource.
        if (kind != KINDS_BY_PREFIX.end() && !match.str(2).ends_with("_BASE"))
            numbers.push_back(
                {match.str(1) + match.str(2), kind->second, static_cast<UINT>(std::stoul(match[3])), match[4]});
    }
    return numbers;
}

// True when a comment beside a resource number quotes a word of its text, or has no Chinese at all.
bool Quotes(std::string_view comment, const CString& text)
{
    // Collects runs of Chinese characters: "報價 (成交)" gives 報價 and 成交. A new word is begun only
    // after one that is not empty, so the first is empty exactly when the comment has no Chinese.
    std::vector<std::string> words(1);
    for (std::size_t at = 0; at < comment.size(); ++at) {
        // These bytes begin the three-byte UTF-8 characters from U+4000 to U+9FFF. The bytes that
        // follow them are below 0xC0 and cannot be mistaken for a beginning.
        const bool isIdeograph = comment[at] >= '\xE4' && comment[at] <= '\xE9';
        if (isIdeograph) {
            words.back() += comment.substr(at, 3);
            at += 2;
        } else if (!words.back().empty()) {
            words.emplace_back();
        }
    }
    // One matching word is enough. The last word may be empty and must not count as a match.
    return words[0].empty()
           || std::ranges::any_of(words, [&](cstr word) { return !word.empty() && text.Contains(word); });
}

// The sources of the client, without the broker's plug-in, which has resources of its own.
std::vector<Path> ClientSources()
{
    std::vector<Path> sources;
    for (std::filesystem::recursive_directory_iterator entry(PROJECT_FOLDER), end; entry != end; ++entry) {
        const std::string name = entry->path().filename();
        // Keeps the walk out of these folders altogether. Sources of tests are passed over below,
        // so sample constants like those in the next test are not taken for real ones.
        if (name == "build" || name == "tsplugin" || name.starts_with("."))
            entry.disable_recursion_pending();
        else if (name.ends_with(".h") || (name.ends_with(".cpp") && !name.ends_with("Test.cpp")))
            sources.push_back(entry->path());
    }
    return sources;
}

}  // namespace

TEST_CASE("resource numbers are recognised by their names")
{
    // Of the four constants two remain: IDS_KIND_BASE goes because of its ending, IDC_NAME because
    // of its prefix.
    const auto numbers =
        NumbersNamedIn("constexpr UINT IDS_FULL = 43526;\nenum { IDD = 355, IDS_KIND_BASE = 39050, IDC_NAME = 1121 };");
    REQUIRE(numbers.size() == 2);
    CHECK(numbers[0].id == 43526);
    CHECK(numbers[1].kind == ResourceKind::Dialog);
}

TEST_CASE("the module has every resource that the code names, with the text that stands beside it")
{
    const std::vector<Path> sources = ClientSources();
    // With no sources the loop would check nothing and the test would pass.
    REQUIRE_FALSE(sources.empty());
    for (const Path& file : sources) {
        for (const auto& [name, kind, id, comment] : NumbersNamedIn(*ReadFile(file))) {
            // Icons are stored under the name of their size, so a look-up without a name would
            // miss them; the 16 pixel entry stands for all sizes. Only strings are compared with
            // their comments.
            if (!CurrentResourceModule().Find(kind, id, kind == ResourceKind::Icon ? "16" : ""))
                FAIL_CHECK(file.string() << ": " << name << " = " << id << " is not in resources/");
            else if (kind == ResourceKind::String && !Quotes(comment, LoadString(id)))
                FAIL_CHECK(file.string() << ": " << name << " = " << id << " is not " << comment << " but "
                                         << LoadString(id));
        }
    }
}

// A colour without a rule would be black in every style, and no other test would notice.
TEST_CASE("every colour that the code names has a rule")
{
    constexpr UINT colorSets = 141;
    const std::string rules(LoadRawResource(colorSets)), names = *ReadFile(Path(PROJECT_FOLDER) / "ui/style/Colors.h");
    // Takes each "name = number," of the header. The comma is required, also after the last
    // enumerator.
    const std::regex color(R"((\w+) = (\d+),)");
    // The iterators refer to `names` and `color`, so both must stay alive and unchanged during the
    // loop.
    const auto begin = std::sregex_iterator(names.begin(), names.end(), color);
    REQUIRE(std::distance(begin, {}) > 0);
    // The quotation marks keep 7 from being found in ID="77". A rule in one style is enough here.
    for (const std::smatch& name : std::ranges::subrange(begin, std::sregex_iterator()))
        CHECK_MESSAGE(rules.find("ID=\"" + name.str(2) + "\"") != rules.npos, "give Color::", name.str(1),
                      " a rule in resources/colors/numbers.txt");
}
