/*
 * Rewrites drawings stored by older page versions to today's tool numbers and area names.
 * UpgradeDrawings splits the text at "[" and "|", passes each drawing to UpgradeDrawing, and joins
 * the parts with the same separators, so that everything else stays unchanged.
 */
#include "panekit/framework/OldDrawings.h"

namespace {

constexpr int VERSION_WITH_OTHER_TOOL_NUMBERS = 105;
// The index is the old number and the value today's: 2 becomes 12, and 12 becomes 11. Numbers
// outside the table are kept.
constexpr int TOOL_OF_OLD_NUMBER[] = {0, 1, 12, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};

// The first page version in which drawings in the area of the compared symbol have the key "37,1,". Before, it was
// "37,2,".
constexpr int FIRST_VERSION_WITH_COMPARED_CANDLES = 115;
constexpr std::string_view OLD_COMPARED_AREA = "37,2,", COMPARED_AREA = "37,1,";

CString UpgradeDrawing(cstr drawing, int version)
{
    std::vector<CString> fields = Split(drawing, ':');
    if (fields.size() < 2)
        return drawing;
    const int tool = ToInt(fields[0]);
    if (version == VERSION_WITH_OTHER_TOOL_NUMBERS && tool >= 0 && tool < std::ssize(TOOL_OF_OLD_NUMBER))
        fields[0] = std::to_string(TOOL_OF_OLD_NUMBER[tool]);
    // Compares from the start of the field, commas included: "37,2,0,0" becomes "37,1,0,0", but
    // "137,2,0,0" stays.
    if (fields[1].starts_with(OLD_COMPARED_AREA))
        fields[1].replace(0, OLD_COMPARED_AREA.size(), COMPARED_AREA);
    return Join(fields, ":");
}

}  // namespace

CString UpgradeDrawings(cstr store, int version)
{
    if (version >= FIRST_VERSION_WITH_COMPARED_CANDLES)
        return store;
    std::vector<CString> sections = Split(store, '[');
    for (CString& section : sections) {
        const std::size_t symbolEnd = section.find(']');
        // Text without a "]", such as a section that was cut off, is passed on as it is.
        if (symbolEnd == CString::npos)
            continue;
        std::vector<CString> drawings = Split(section.substr(symbolEnd + 1), '|');
        for (CString& drawing : drawings)
            drawing = UpgradeDrawing(drawing, version);
        section = section.substr(0, symbolEnd + 1) + Join(drawings, "|");
    }
    return Join(sections, "[");
}
