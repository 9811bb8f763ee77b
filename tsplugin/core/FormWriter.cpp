/*
 * Turns the arguments of one trade request into the text of its form. BuildFormBody runs the
 * steps, and they append to m_form, so the order of the calls is the order of the fields: accounts
 * and login first, then either signatures and rows or one XML field for a batch. Building a row
 * can also put records into the ResultHolder, where the parser of the answer later finds them by
 * position. Arguments that don't fit the message end in an exception, and no body is returned.
 */
#include "tsplugin/core/FormWriter.h"

#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Envelope.h"
#include "protocol/envelope/Texts.h"

namespace Ts {
namespace {

// The value of Settings::loginScheme that selects the fields s0 to s2 instead of u3, t0 and t1.
constexpr View digestLoginScheme = "101";

// Which text of the caller's signatures goes into which of the elements CA0 to CA7: {number of the element, index of
// the text}.
constexpr std::pair<int, int> signatureFields[] = {{0, 3}, {1, 0}, {2, 1}, {3, 5}, {5, 2}, {6, 6}, {7, 4}};

void Require(bool isSound)
{
    // invalid_argument is a std::logic_error, the kind of exception that the class promises to its
    // callers.
    if (!isSound)
        throw std::invalid_argument("the arguments do not fit the message");
}

View MarketLetters(int marketKind)
{
    constexpr View letters[] = {"", "S", "F", "HK", "EMG"};
    // Kinds outside 1 to 4 give an empty text: 3 gives "HK", but 0 and 5 give "".
    return marketKind > 0 && marketKind < std::ssize(letters) ? letters[marketKind] : "";
}

}  // namespace

CFormWriter::CFormWriter(const CXMLParser& message, const Settings& settings, int passwordLevel, ResultHolder& holder)
    : m_message(message)
    , m_settings(settings)
    , m_passwordLevel(passwordLevel)
    , m_holder(holder)
{
}

CString CFormWriter::BuildFormBody(const RequestArguments& arguments)
{
    // An answer in blocks is matched with the groups of a batch, so such a message makes no sense
    // without one.
    Require(arguments.batch || m_message.form != AnswerForm::Blocks);
    // A message with its own builder gets the plain arguments, and none of the steps below run for
    // it.
    if (m_message.BuildFormBody)
        return m_message.BuildFormBody(arguments.accounts,
                                       arguments.signatures ? *arguments.signatures : SignatureList(), arguments.rows);
    AddAccounts(arguments.accounts);
    if (arguments.batch) {
        CString groups;
        for (const auto& [index, group] : *arguments.batch)
            groups += GroupXml(group);
        AppendField(m_form, "p0", "<Result>" + groups + "</Result>");
    } else {
        // An empty first text stands for a request without signatures. No "ca" field is written
        // then.
        if (m_message.NeedsSignature() && arguments.signatures && !arguments.signatures->front().empty())
            AddSignatures(*arguments.signatures);
        AddRows(arguments);
    }
    // Moves the form out, so a writer serves for one request.
    return std::move(m_form);
}

// Writes the fields about the accounts. For several accounts the form has all login ids, but everything else only from
// the last account.
void CFormWriter::AddAccounts(const AccountList& accounts)
{
    // No account at all is accepted, too. The form then has neither account nor login fields.
    Require(accounts.size() <= 1 || m_message.IsMultiAccount());
    if (accounts.empty())
        return;
    const AccountEntry& account = accounts.back();
    Row ids;
    std::ranges::transform(accounts, std::back_inserter(ids), &AccountEntry::loginId);
    const CString loginIds = Join(ids, ",");

    AppendField(m_form, "u0", loginIds);
    AppendField(m_form, "u1", account.branch);
    if (m_message.NeedsPassword(m_passwordLevel))
        AppendField(m_form, "u4", CEncryptEngine::Get().EncipherWithSalt(account.password));
    AppendField(m_form, "u5", Join(m_settings.firstIds, ","));
    // Empty settings are replaced: the source by "5", the session text by "0".
    AppendField(m_form, "u6", FirstOf(account.source, "5"));
    AppendField(m_form, "u7", FirstOf(m_settings.sessionText, "0"));
    AppendField(m_form, "u8", Join(m_settings.secondIds, ","));
    AppendField(m_form, "u9", m_settings.idText);
    // With several accounts the field is sent empty, since `extra` belongs to a single account.
    AppendField(m_form, "u10", accounts.size() == 1 ? account.extra : CString());
    AddLogin(account, loginIds);
}

void CFormWriter::AddLogin(const AccountEntry& account, cstr loginIds)
{
    const CEncryptEngine& engine = CEncryptEngine::Get();
    if (m_settings.loginScheme == digestLoginScheme) {
        // The same time goes into both digests and into s2, from which the receiver learns what
        // they were made with.
        const CString now = m_settings.GetServerNow().Format("%Y%m%d%H%M%S");
        AppendField(m_form, "s0", engine.EncipherWithSalt(account.tradeKey, now));
        AppendField(m_form, "s1", engine.Sha1Base64(account.password + now));
        AppendField(m_form, "s2", now);
    } else {
        const CString now = m_settings.GetServerNow().Format(timestampPattern);
        AppendField(m_form, "u3", account.tradeKey);
        AppendField(m_form, "t0", now);
        // The token covers the same joined ids as u0 and the time sent in t0, so it must be made
        // from exactly these texts.
        AppendField(m_form, "t1", engine.MakeRequestToken(loginIds, now));
    }
}

void CFormWriter::AddSignatures(const SignatureList& signatures)
{
    // The largest index in the table is 6, so the list must hold at least seven texts. There is no
    // field "ca4".
    for (const auto& [field, index] : signatureFields)
        AppendField(m_form, fmt::format("ca{}", field), signatures[index]);
}

void CFormWriter::AddRows(const RequestArguments& arguments)
{
    Row values;
    if (m_message.IsMultiRow()) {
        // The count comes first, then one field for each row: the rows {a, b} and {c, d} give
        // p0=2, p1=a|b and p2=c|d, before any encoding.
        values.push_back(std::to_string(arguments.rows.size()));
        for (std::size_t i = 0; i < arguments.rows.size(); ++i) {
            const Row row = BuildRow(arguments, i);
            // A separator inside a value would shift the values after it, so that a price could be read as a quantity.
            Require(std::ranges::none_of(row, [](cstr value) { return value.Contains("|"); }));
            values.push_back(Join(row, "|"));
        }
    } else if (!arguments.rows.empty() || m_message.DoesAct()) {
        // A message that acts needs exactly one row. One that merely asks may have none, and then
        // no "p" field is written.
        Require(arguments.rows.size() == 1);
        values = BuildRow(arguments, 0);
    }
    for (std::size_t i = 0; i < values.size(); ++i)
        AppendField(m_form, fmt::format("p{}", i), values[i]);
}

CString CFormWriter::GroupXml(const AccountGroup& group)
{
    // A group without accounts throws std::out_of_range, which is a std::logic_error, too.
    const AccountEntry& account = group.accounts.at(0);
    // The block must exist before the rows are built, because BuildRow puts their records into the
    // last block. The answer's blocks are later matched with these by position.
    m_holder.blocks.push_back({account.accountId, MarketLetters(account.marketKind)});
    CString xml =
        fmt::format("<Data id='{}' mk='{}'>", EscapeXml(account.accountId), MarketLetters(account.marketKind));
    for (std::size_t i = 0; i < group.rows.size(); ++i) {
        const Row row = BuildRow({group.accounts, group.rows, nullptr, &group.rowTags}, i);
        // The first value becomes "aid" and the rest are numbered from 0: {x, y, z} gives aid='x'
        // p0='y' p1='z'. An empty row throws.
        xml += fmt::format("<Row aid='{}' ", EscapeXml(row.at(0)));
        for (std::size_t position = 1; position < row.size(); ++position)
            xml += fmt::format(" p{}='{}'", position - 1, EscapeXml(row[position]));
        xml += " />";
    }
    for (const auto& [field, index] : signatureFields)
        xml += fmt::format("<CA{0}>{1}</CA{0}>", field, EscapeXml(group.signatures[index]));
    return xml + "</Data>";
}

Row CFormWriter::BuildRow(const RequestArguments& arguments, std::size_t index)
{
    if (!m_message.BuildRow)
        return arguments.rows[index];
    // Tags may be absent altogether or for the last rows. The builder then gets a null pointer.
    const Row* tags = arguments.rowTags && index < arguments.rowTags->size() ? &(*arguments.rowTags)[index] : nullptr;
    // For a batch the records go into the block that GroupXml has just begun, otherwise into the
    // flat list.
    RecordList& records = m_message.form == AnswerForm::Blocks ? m_holder.blocks.back().records : m_holder.records;
    return m_message.BuildRow(arguments.rows[index], {arguments.accounts, tags, m_settings.lotUnits, records});
}

}  // namespace Ts
