/*
 * Turns a broker's XML answer into the XML of the reply and into records in the ResultHolder.
 * HandleAnswer checks the size, converts character references and parses; ParseResult then deals
 * with errors and refusals and picks a parser by the message's form. The parsers collect their
 * output in m_xml and m_records, which are passed on at the very end, so an exception while
 * reading yields a failure instead of half a result. Orders recorded at sending are completed on
 * the way, matched by their position from m_firstSent on.
 */
#include "tsplugin/core/ParserEngine.h"

#include "platform/core/Encoding.h"
#include "protocol/envelope/Texts.h"
#include "tsplugin/resources/Resources.h"

#include <sstream>
#include <utility>

namespace Ts {
namespace {

// Limits for the memory that a hostile answer can take. They are far above any real answer.
constexpr std::size_t mostElements = 250'000, mostAttributes = 8'000'000;

void Require(bool isExpected)
{
    // HandleAnswer catches this and reports the whole answer as unexpected.
    if (!isExpected)
        throw std::runtime_error("the answer is not what its page gives");
}

std::size_t CountUpTo(View text, char sign, std::size_t most)
{
    std::size_t count = 0;
    // Stops at `most` + 1, which is enough to show that the limit is exceeded, without a walk
    // through the rest of a huge text.
    for (std::size_t at = text.find(sign); at != text.npos && count <= most; at = text.find(sign, at + 1))
        ++count;
    return count;
}

bool IsOfSaneSize(View answer)
{
    // The shortest attribute is like " a=''", with its blank. An answer below 8,000,000 * 5 =
    // 40,000,000 bytes therefore can't have too many, and the second count is skipped.
    constexpr std::size_t shortestAttribute = 5;
    return CountUpTo(answer, '<', mostElements) <= mostElements
           && (answer.size() < mostAttributes * shortestAttribute
               || CountUpTo(answer, '=', mostAttributes) <= mostAttributes);
}

// Converts character references to Big5. The XML parser would turn them into UTF-8, in the middle of Big5 text.
std::string WithReferencesInBig5(std::string answer)
{
    constexpr std::size_t longestReference = 12;
    constexpr std::uint32_t firstBeyondAscii = 0x80, lastCharacter = 0x10FFFF;
    std::string converted;
    std::size_t copied = 0;
    for (std::size_t at = answer.find("&#"); at != answer.npos; at = answer.find("&#", at + 1)) {
        // If the text ends after "&#", this reads the terminating null of the string, which is
        // allowed.
        const bool isHex = answer[at + 2] == 'x';
        const char* last = answer.data() + std::min(at + longestReference, answer.size());
        std::uint32_t character = 0;
        const char* end = std::from_chars(answer.data() + at + 2 + isHex, last, character, isHex ? 16 : 10).ptr;
        // ASCII references are left to the parser: "&#60;" turned into a bare "<" here would be
        // read as markup. A number too large for the type leaves `character` at 0 and is skipped
        // in the same way.
        if (*end != ';' || character < firstBeyondAscii)
            continue;
        converted.append(answer, copied, at - copied);
        // The eight bytes of "&#20013;" become the two of its Big5 code. Numbers above the last
        // character are lowered to it, and what Big5 lacks becomes "?".
        converted += ToBig5(ToUtf8(static_cast<char32_t>(std::min(character, lastCharacter)))).value_or("?");
        copied = end + 1 - answer.data();
    }
    // `copied` is still 0 if nothing was converted, and the answer is returned without a copy.
    return copied == 0 ? std::move(answer) : converted + answer.substr(copied);
}

std::vector<pugi::xml_node> RowsOf(pugi::xml_node data, RowOrder order)
{
    // The keys are computed once per row, before sorting. A missing Data element has no children
    // and gives an empty list.
    std::vector<std::pair<SortKey, pugi::xml_node>> keyed;
    for (const pugi::xml_node row : data.children("Row"))
        keyed.emplace_back(order ? order(row) : SortKey(), row);
    // The sort is stable, so rows with equal keys stay in the order of the answer. Without an
    // order all rows do.
    if (order)
        std::ranges::stable_sort(keyed, {}, &std::pair<SortKey, pugi::xml_node>::first);
    const auto rows = keyed | std::views::values;
    return {rows.begin(), rows.end()};
}

CString TextOf(pugi::xml_node result)
{
    CString text;
    // find_node serves as a walk here: the result false makes it go on through all descendants.
    // Elements have an empty value and add nothing.
    result.find_node([&](pugi::xml_node node) {
        text += node.value();
        return false;
    });
    return text;
}

CString TextInfo(CString text)
{
    // "]]>" would end the CDATA section, so it is split between two: "a]]>b" becomes
    // "<![CDATA[a]]]]><![CDATA[>b]]>".
    text.Replace("]]>", "]]]]><![CDATA[>");
    return "<Info><Data><![CDATA[" + text + "]]></Data></Info>";
}

std::string MarkupOf(pugi::xml_node element)
{
    std::ostringstream markup;
    // As at loading, UTF-8 is named so that pugixml writes the Big5 bytes without converting them.
    element.print(markup, "", pugi::format_raw, pugi::encoding_utf8);
    return markup.str();
}

CString MarkupInfo(pugi::xml_node data)
{
    Require(data);
    return "<Info>" + MarkupOf(data) + "</Info>";
}

CString CertificatesInfo(pugi::xml_node data)
{
    // One CA element must exist, but those without a Type are left out, so the list in the result
    // can still be empty.
    Require(data.child("CA"));
    std::string typed;
    for (const pugi::xml_node certificate : data.children("CA"))
        typed += View(certificate.attribute("Type").value()).empty() ? "" : MarkupOf(certificate);
    return "<Info><Data>" + typed + "</Data></Info>";
}

void ReadResetTime(pugi::xml_node data, ResultHolder& holder)
{
    constexpr int partLength = 6;  // length of the date, and of the time, in "yymmdd-hhmmss"
    const CString text = data.attribute("ResetTime").value();
    // "240305-090700" has 13 characters and gives "240305" and "090700". Any other form clears
    // both fields. The length is tested first, so that the index is valid.
    const bool isSound = text.GetLength() == 2 * partLength + 1 && text[partLength] == '-';
    holder.resetDate = text.Left(isSound ? partLength : 0);
    holder.resetTime = text.Right(isSound ? partLength : 0);
}

// True if the row names an order or an error. Otherwise the answer does not tell whether the broker has done anything.
bool IsVerdict(const CAnswerRow& row)
{
    return std::ranges::any_of(std::array{"OID", "OrderNo", "IOID", "SAOID", "Code", "ErrCode", "ErrMsg"},
                               [&](const char* name) { return !row[name].empty(); });
}

bool IsRefusal(pugi::xml_node row)
{
    // A missing row or attribute gives an empty code, which is no refusal, and neither is "0".
    const View code = row.attribute("Code").value();
    return !code.empty() && code != "0";
}

}  // namespace

CParserEngine::CParserEngine(const CXMLParser& message, CTrevaneFmt& writer, std::size_t firstSent)
    : m_message(message)
    , m_writer(writer)
    , m_holder(writer.GetResultHolder())
    , m_firstSent(firstSent)
{
}

void CParserEngine::HandleAnswer(std::string answer)
{
    const auto fail = [&](Text text) {
        m_writer.Fail(ResultCode::Failed, CTrevaneFmt::Stage::Reading, LoadText(text));
    };
    if (!IsOfSaneSize(answer))
        return fail(Text::UnexpectedXml);
    answer = WithReferencesInBig5(std::move(answer));
    m_xml.reserve(answer.size());

    // The encoding is given as UTF-8, so that the parser leaves the bytes of the Big5 text alone. Brokers may put blanks
    // behind codes; with them a code would equal no other.
    constexpr unsigned options = pugi::parse_default | pugi::parse_wnorm_attribute;
    pugi::xml_document document;
    // Parsing in place makes the nodes point into `answer`, which must therefore stay unchanged as
    // long as `document` is used.
    if (!document.load_buffer_inplace(answer.data(), answer.size(), options, pugi::encoding_utf8))
        return fail(Text::NotXml);
    try {
        ParseResult(document.child("Result"));
    } catch (const std::exception&) {
        // Also catches std::bad_cast from CompleteOrder, so an answer that doesn't fit becomes a
        // failed result and not an exception for the caller.
        fail(Text::UnexpectedXml);
    }
}

void CParserEngine::ParseResult(pugi::xml_node result)
{
    // The node is null if the document has another root element.
    Require(result);
    m_holder.serverTime = result.attribute("ServerTime").value();  // refusals have it, too
    const pugi::xml_node data = result.child("Data"), error = result.child("Error");
    ReadResetTime(data, m_holder);
    const CString code = error.attribute("Code").value(), description = error.attribute("Msg").value();
    // A description without a code is an error as well. If there is no Error element, both texts
    // are empty.
    if (!code.empty() || !description.empty())
        return m_writer.Refuse(code, description);
    if (const pugi::xml_node row = data.child("Row"); m_message.IsRefusedAsWhole() && IsRefusal(row))
        return ParseRefusal(CAnswerRow(row));

    switch (m_message.form) {
    case AnswerForm::Rows:
        // Without data rows the account's summary is not left out but written from an empty row.
        ParseAccount(data.child("Row") ? result.child("Account").child("Row") : pugi::xml_node());
        ParseRecords(data);
        break;
    case AnswerForm::Summary: ParseSummary(data); break;
    case AnswerForm::Blocks: ParseBlocks(result); break;
    case AnswerForm::Sections: ParseSections(result); break;
    case AnswerForm::Text: ParseText(result); break;
    case AnswerForm::Markup: m_xml = MarkupInfo(data); break;
    case AnswerForm::Certificates: m_xml = CertificatesInfo(data); break;
    case AnswerForm::Nothing: break;
    // Returns before any record or XML is passed on.
    case AnswerForm::TimedOut: return m_writer.GiveUp();
    }
    // If a row has led to a follow-up, that alone goes to the writer. The XML and the records read
    // so far are dropped.
    if (m_followUp)
        return m_writer.SetRequestEcho(*m_followUp);
    KeepRecords();
    m_writer.AddDataXml(std::move(m_xml));
}

// Reports an answer that refuses the whole request. The answer may still name the broker's order, which is then written
// into the record of the order that was sent.
void CParserEngine::ParseRefusal(CAnswerRow row)
{
    if (m_message.complete)
        CompleteOrder(m_holder.records, m_firstSent, row);
    m_writer.Refuse(row["Code"], row["CodeMsg"]);
}

void CParserEngine::ParseAccount(pugi::xml_node row)
{
    if (!m_message.accountColumns.empty())
        WriteSummary(m_message.accountColumns, CAnswerRow(row));
}

void CParserEngine::ParseRecords(pugi::xml_node data)
{
    const std::vector<pugi::xml_node> rows = RowsOf(data, m_message.rows.order);
    // For a message that acts, an answer without rows confirms nothing and is an error. For a
    // query it is an empty result, without a Records element.
    Require(!rows.empty() || !m_message.DoesAct());
    if (rows.empty())
        return;

    m_xml += "<Records>";
    for (std::size_t i = 0; i < rows.size() && !m_followUp; ++i) {
        CAnswerRow row(rows[i]);
        Require(!m_message.DoesAct() || IsVerdict(row));
        if (!IsKept(m_message.rows, row))
            continue;
        // Row i answers the order at m_firstSent + i: with 3 orders before this request, row 1
        // completes the record at index 4. A dropped row still counts, or the rows after it would
        // complete the wrong orders.
        if (m_message.complete)
            CompleteOrder(m_holder.records, m_firstSent + i, row);
        // Must follow CompleteOrder, which can set the "Type" that is written here.
        WriteRecord(row);
        if (m_message.rows.record && m_writer.WantsRecords())
            m_records.push_back(m_message.rows.record(row));
    }
    m_xml += "</Records>";
}

void CParserEngine::ParseSummary(pugi::xml_node data)
{
    const std::vector<pugi::xml_node> rows = RowsOf(data, nullptr);
    // No row, or more than one, gives an empty result and not an error.
    if (rows.size() != 1)
        return;
    const CAnswerRow row(rows.front());
    Require(IsKept(m_message.rows, row));
    WriteSummary(m_message.rows.columns, row);
}

// Takes the text of the answer as the result. For a trade it must not be empty: an empty one does not confirm anything.
void CParserEngine::ParseText(pugi::xml_node result)
{
    CString text = TextOf(result);
    Require(!text.empty() || !m_message.DoesAct());
    m_xml = TextInfo(std::move(text));
}

// Reads an answer with a block for each account group, in the order of the groups. A block with another account's name
// is an error, as it proves nothing about the orders.
void CParserEngine::ParseBlocks(pugi::xml_node result)
{
    Require(result.child("Data"));
    m_xml += "<OrderBlocks>\r\n";
    // Takes the place of the sent records for surplus blocks. As it is empty, CompleteOrder does
    // nothing for them, though their rows are still written.
    RecordList noOrders;
    std::size_t index = m_firstSent;
    for (const pugi::xml_node data : result.children("Data")) {
        ResultBlock* sent = index < m_holder.blocks.size() ? &m_holder.blocks[index++] : nullptr;
        const View accountId = data.attribute("id").value();
        // A block without an id is accepted by its position alone.
        Require(!sent || accountId.empty() || accountId == sent->accountId);
        ParseBlock(data, sent ? sent->records : noOrders);
    }
    m_xml += "</OrderBlocks>\r\n";
}

void CParserEngine::ParseBlock(pugi::xml_node data, RecordList& orders)
{
    const View letters = data.attribute("mk").value();
    // The numbers are indexes into m_message.sections, whose columns are used for the block. "S"
    // and "EMG" share the first.
    constexpr std::pair<View, std::size_t> sections[] = {{"S", 0}, {"EMG", 0}, {"F", 1}, {"HK", 2}};
    const auto section =
        std::ranges::find_if(sections, [&](const auto& known) { return EqualsNoCase(known.first, letters); });
    const std::vector<pugi::xml_node> rows = RowsOf(data, nullptr);
    // Blocks without rows or with other market letters are passed over, and their orders are not
    // marked as answered.
    if (rows.empty() || section == std::end(sections))
        return;

    m_xml += fmt::format("<OrderBlock id='{}' mk='{}'>\r\n", EscapeXml(data.attribute("id").value()), letters);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        CAnswerRow row(rows[i]);
        Require(IsVerdict(row));
        CompleteOrder(orders, i, row);
        m_xml += "<Record ";
        WriteColumns(m_message.sections[section->second].columns, row);
        m_xml += " />\r\n";
    }
    m_xml += "</OrderBlock>\r\n";
}

void CParserEngine::ParseSections(pugi::xml_node result)
{
    for (const pugi::xml_node data : result.children("Data")) {
        const auto type = ParseNumber<std::size_t>(data.attribute("Type").value());
        // This form produces records but no XML, so there is nothing to do if the writer wants
        // none. A Type that is no number or has no section is skipped.
        if (!type || *type >= m_message.sections.size() || !m_writer.WantsRecords())
            continue;
        const RowTable& table = m_message.sections[*type];
        for (const pugi::xml_node row : RowsOf(data, table.order))
            m_records.emplace_back(table.record(CAnswerRow(row)))->RecordKind = std::to_string(*type);
    }
}

bool CParserEngine::IsKept(const RowTable& table, const CAnswerRow& row)
{
    // An unsound row is dropped whatever else it has. If a required attribute is missing,
    // OnRecordFieldMissing can still keep the row, or set m_followUp, which stops ParseRecords.
    if (table.IsSound && !table.IsSound(row))
        return false;
    return std::ranges::all_of(table.required, [&](const Attribute& attribute) { return row.Has(attribute); })
           || (table.OnRecordFieldMissing && table.OnRecordFieldMissing(row, m_followUp));
}

void CParserEngine::CompleteOrder(RecordList& orders, std::size_t index, CAnswerRow& row)
{
    // An answer may have more rows than there are recorded orders. The surplus changes nothing.
    if (index >= orders.size())
        return;
    // The cast to a reference throws if the record is not an order, which makes the answer a
    // failed one.
    auto& order = dynamic_cast<CResultOrderBase&>(*orders[index]);
    m_message.complete(order, row);
    // Set after `complete`, so that an order is not marked as answered if that throws.
    order.isAnswered = true;
    // Puts the flag of the sent order into the row, so that the columns written afterwards see it
    // instead of the answer's own "Type".
    if (const auto* placed = dynamic_cast<const CResultAnyOrder*>(&order))
        row.Set("Type", placed->PreOrderFlag);
}

void CParserEngine::WriteRecord(const CAnswerRow& row)
{
    m_xml += "<Record ";
    WriteColumns(m_message.rows.columns, row);

    bool hasDetails = false;
    if (!m_message.rows.detailColumns.empty()) {
        row.ForEachDetail([&](const CAnswerRow& detail) {
            // The Record tag is left open until the first detail, where std::exchange still gives
            // false and " >" is added. A row without details ends with "/>" below.
            m_xml += std::exchange(hasDetails, true) ? "<Detail " : " ><Detail ";
            WriteColumns(m_message.rows.detailColumns, detail);
            m_xml += " />";
        });
    }
    m_xml += hasDetails ? "</Record>" : " />";
}

void CParserEngine::WriteSummary(const Columns& columns, const CAnswerRow& row)
{
    m_xml += "<Summary ";
    WriteColumns(columns, row);
    m_xml += " />";
}

void CParserEngine::WriteColumns(const Columns& columns, const CAnswerRow& row)
{
    int next = 0;
    const auto write = [&](View text) {
        const fmt::format_int number(next++);
        m_xml += 'F';
        m_xml.append(number.data(), number.size()).append("='");
        AppendEscapedXml(m_xml, text);
        m_xml += "' ";
    };
    for (const auto& [number, value] : columns) {
        // Column numbers must rise without duplicates, and gaps are filled with empty attributes:
        // columns 0 and 2 with the values x and y give F0='x' F1='' F2='y'.
        Require(number >= next);
        while (next < number)
            write({});
        write(value.Of(row));
    }
}

void CParserEngine::KeepRecords()
{
    for (std::unique_ptr<CResultCache>& read : m_records) {
        // The holder takes ownership. The plain pointer stays valid when the list grows, because
        // the record itself doesn't move, but the record must live as long as `keys` refers to it.
        CResultCache* record = m_holder.records.emplace_back(std::move(read)).get();
        // Records of sections are kept without keys, and they don't affect the latest update.
        if (m_message.form == AnswerForm::Sections)
            continue;
        // If two records share a key, it leads to the later one.
        for (CString& key : record->GetKeys())
            m_holder.keys.insert_or_assign(std::move(key), record);
        // std::tie holds references, so the assignment below changes lastDate and lastTime in the
        // holder. The comparison looks at the date first, and at the time if the dates are equal.
        auto latest = std::tie(m_holder.lastDate, m_holder.lastTime);
        if (const std::tuple update(record->GetUpdateDate(), record->GetUpdateTimeValue()); update > latest)
            latest = update;
    }
}

}  // namespace Ts
