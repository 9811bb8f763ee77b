/*
 * Turns drawings into text and back, and cuts one symbol's section out of the store or puts it in.
 * The separators are nested: | between drawings, : between fields, ; between points, and # or ?
 * within a point, style or note. TakeOut does the work for both reading and replacing, so both
 * agree on where a section begins and ends. Writing and reading must list the fields in the same
 * order, since they have no names.
 */
#include "panekit/tools/drawings/DrawingStore.h"

#include "modules/utility/Cipher.h"
#include "platform/core/Encoding.h"

namespace {

// Reads the fields of a text one after the other. A missing field leaves its member unchanged.
class CFieldReader {
public:
    CFieldReader(cstr text, char separator)
        : m_fields(Split(text, separator))
    {
    }

    std::size_t GetCount() const { return m_fields.size(); }

    // The fields are converted from left to right, and m_next stays where it is afterwards, so a
    // second Read goes on with the next field.
    template <class... Members>
    void Read(Members&... members)
    {
        ((m_next < m_fields.size() ? Convert(m_fields[m_next++], members) : void()), ...);
    }

private:
    static void Convert(cstr field, CString& member) { member = field; }
    static void Convert(cstr field, int& member) { member = ToInt(field); }
    static void Convert(cstr field, bool& member) { member = ToInt(field) != 0; }
    // Colours are written as signed numbers. Reading 64 bits and cutting them to COLORREF restores
    // the same colour from a negative number: -1 becomes 0xFFFFFFFF.
    static void Convert(cstr field, COLORREF& member) { member = static_cast<COLORREF>(ToInt64(field)); }
    // Turns nan and inf into 0. A nan would not even equal itself, so comparing drawings would
    // fail.
    static void Convert(cstr field, double& member) { member = std::isfinite(ToDouble(field)) ? ToDouble(field) : 0; }

    std::vector<CString> m_fields;
    std::size_t m_next = 0;
};

// Returns the text of a note as it is stored: in Base64, made from Big5 or, if that would lose characters, from UTF-8.
CString EncodeNoteText(cstr text)
{
    // Big5 is used only if reading it back gives exactly the same text. Base64 has none of the
    // separators or brackets, so a note may contain them.
    const auto big5 = ToBig5(text);
    return Base64Enc(big5 && FromUtf8OrBig5(*big5) == text ? *big5 : text);
}

CString FormatPoint(const ToolPoint& point)
{
    // Writes the value with six decimals and no exponent: 5.5 becomes 5.500000.
    return fmt::format("{}#{}#{:f}#{}", point.Date, point.Time, point.Value, point.BarIndex);
}

CString FormatNote(const NoteInfo& note)
{
    return fmt::format("{}?{}?{}?{}?{}", note.FontStyle, note.Align, static_cast<int>(note.TextColor),
                       EncodeNoteText(note.Text).c_str(), note.FontSize);
}

CString FormatStyle(const StyleInfo& style)
{
    return fmt::format("{}#{}#{}#{}", style.LineStyle, style.LineWidth, static_cast<int>(style.FillColor),
                       static_cast<int>(style.LineColor));
}

ToolPoint ParsePoint(cstr text)
{
    CFieldReader fields(text, '#');
    ToolPoint point;
    // A point with another number of fields is left at its defaults as a whole, not half read.
    if (fields.GetCount() != 3 && fields.GetCount() != 4)
        return point;
    fields.Read(point.Date, point.Time, point.Value);
    // Applies if the fourth field is missing: 20240102#0#5.5 gets bar index -1, but with #7 behind
    // it the next Read sets 7.
    point.BarIndex = point.Date != 0 && point.Value != 0 ? -1 : 0;
    fields.Read(point.BarIndex);
    return point;
}

NoteInfo ParseNote(cstr text)
{
    NoteInfo note;
    CString encoded;
    CFieldReader(text, '?').Read(note.FontStyle, note.Align, note.TextColor, encoded, note.FontSize);
    note.Text = FromUtf8OrBig5(Base64Dec(encoded).value_or(""));
    return note;
}

// Parted: the drawings of one symbol, the rest of the store without them, and the position from which they were taken.
struct Parted {
    CString drawings, others;
    std::size_t place = CString::npos;
};

Parted TakeOut(cstr symbol, cstr store)
{
    // The brackets belong to the search text, so that symbol 1 doesn't match [11].
    const std::string header = '[' + symbol + ']';
    Parted parted;
    std::size_t end = 0;
    // The loop finds all sections of the symbol: a damaged store may have several.
    for (std::size_t start; (start = store.find(header, end)) != CString::npos;) {
        // `place` counts in `others`, not in the store. For A in [A]1[B]2[A]3, `others` becomes
        // [B]2, `place` stays 0 from the first section, and `drawings` becomes 1|3|.
        parted.others += store.substr(end, start - end);
        parted.place = std::min(parted.place, parted.others.size());
        const std::size_t body = start + header.size();
        end = std::min(store.find('[', body), store.size());
        parted.drawings += store.substr(body, end - body) + '|';
    }
    parted.others += store.substr(end);
    // If the symbol has no section, `place` is still npos and becomes the end, so a new section is
    // appended.
    parted.place = std::min(parted.place, parted.others.size());
    return parted;
}

}  // namespace

CString CDrawingStore::FormatDrawing(const ToolData& drawing)
{
    const auto& [first, second, third] = drawing.Points;
    return Join({std::to_string(drawing.ToolID), drawing.AreaKey, std::to_string(drawing.Period),
                 drawing.AllAreas ? "1" : "0", Join({FormatPoint(first), FormatPoint(second), FormatPoint(third)}, ";"),
                 std::to_string(drawing.Reserved),
                 drawing.ToolID == Tool::Note ? FormatNote(drawing.Note) : FormatStyle(drawing.Style)},
                ":");
}

ToolData CDrawingStore::ParseDrawing(cstr text)
{
    ToolData drawing;
    CString points, look;
    CFieldReader(text, ':').Read(drawing.ToolID, drawing.AreaKey, drawing.Period, drawing.AllAreas, points,
                                 drawing.Reserved, look);

    const std::vector<CString> groups = Split(points, ';');
    for (std::size_t i = 0; i < std::min(groups.size(), drawing.Points.size()); ++i)
        drawing.Points[i] = ParsePoint(groups[i]);

    StyleInfo& style = drawing.Style;
    // The last field is a note or a style depending on the tool, so ToolID must have been read
    // before.
    if (drawing.ToolID == Tool::Note)
        drawing.Note = ParseNote(look);
    else
        CFieldReader(look, '#').Read(style.LineStyle, style.LineWidth, style.FillColor, style.LineColor);
    return drawing;
}

CString CDrawingStore::JoinDrawings(const std::vector<ToolData>& drawings)
{
    std::vector<CString> texts;
    std::ranges::transform(drawings, std::back_inserter(texts), FormatDrawing);
    return Join(texts, "|");
}

std::vector<ToolData> CDrawingStore::ParseDrawingSection(cstr symbol, cstr store)
{
    // Empty parts must be skipped, because TakeOut puts a | behind each section, also behind the
    // last.
    std::vector<CString> texts = Split(TakeOut(symbol, store).drawings, '|', EmptyParts::Skip);
    // Cuts the list before parsing, so that surplus drawings cost no conversion.
    texts.resize(std::min(texts.size(), MAX_DRAWINGS));
    std::vector<ToolData> drawings;
    std::ranges::transform(texts, std::back_inserter(drawings), ParseDrawing);
    return drawings;
}

CString CDrawingStore::ReplaceDrawingSection(cstr symbol, cstr store, cstr drawings)
{
    Parted parted = TakeOut(symbol, store);
    return parted.others.insert(parted.place, drawings.IsEmpty() ? "" : '[' + symbol + ']' + drawings);
}
