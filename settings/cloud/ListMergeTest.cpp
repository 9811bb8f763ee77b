/*
 * Checks merging with a table of small cases, written in a shorthand that is turned into list
 * files. Whole files are compared, so the order of the entries counts too: those of this side come
 * first, and additions from the other side follow.
 */
#include "settings/cloud/ListMerge.h"

#include "modules/xml/XmlDoc.h"
#include "tests/support/Testing.h"

TEST_CASE("what two machines have made of a list comes together, unless it is the same entry")
{
    // Makes a list file from entries such as "a=x". With a number instead of a text, the entry is an alert that went
    // off on that day.
    const auto fileOf = [](cstr entries) {
        const CXmlDoc file("Lists");
        for (cstr entry : Split(entries, ' ', EmptyParts::Skip)) {
            pugi::xml_node node = file.GetRoot().append_child("Entry");
            // "b=x" gives the ID "b" and the value "x"; an ID is therefore a single character.
            node.append_attribute("ID") = entry.Left(1).c_str();
            if (const int day = ToInt(entry.Mid(2)))
                node.append_attribute("Triggered") = day;
            else
                node.text() = entry.Mid(2).c_str();
        }
        return file.ToFileBytes();
    };
    const struct {
        // An empty string stands for a list whose root has no entries, not for a missing list.
        const char *when, *common, *ours, *theirs, *merged;  // `merged` is null if the user must choose
        std::optional<ListVersion> winner = {};
    } cases[] = {
        {"each added one", "a=x", "a=x b=x", "a=x c=x", "a=x b=x c=x"},
        {"each changed one", "a=x b=x", "a=y b=x", "a=x b=y", "a=y b=y"},
        {"each deleted one", "a=x b=x c=x", "a=x c=x", "b=x c=x", "c=x"},
        {"deleted here, changed there", "a=x", "", "a=y", "a=y"},
        {"deleted there, changed here", "a=x", "a=y", "", "a=y"},
        {"both made the same change", "a=x", "a=y b=x", "a=y", "a=y b=x"},
        {"both changed one", "a=x b=x", "a=y b=x", "a=z b=x", nullptr},
        {"the cloud's one is chosen", "a=x b=x", "a=y b=y c=x", "a=z b=x d=x", "a=z b=y c=x d=x", ListVersion::Theirs},
        {"the one here is chosen", "a=x b=x", "a=y b=y c=x", "a=z b=x d=x", "a=y b=y c=x d=x", ListVersion::Ours},
        {"a new machine has lists of its own", "", "a=x b=x", "a=x c=x", "a=x b=x c=x"},
        {"an alert went off on both", "a=1", "a=20250304", "a=20250303", "a=20250304"},
    };
    for (const auto& c : cases) {
        INFO(CString(c.when));
        // A winner decides only the entries that both sides changed. Where the cloud's one is
        // chosen, a becomes z, but b keeps the y from here, because only this side changed it; c
        // stays and d is appended.
        const std::optional<std::string> merged =
            MergeLists(fileOf(c.common), fileOf(c.ours), fileOf(c.theirs), c.winner);
        CHECK(merged == (c.merged ? std::optional(fileOf(c.merged)) : std::nullopt));
    }
}
