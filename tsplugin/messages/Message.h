// A message is one page of the broker: how a row is sent to it, and how its answer is read.
#pragma once

#include "protocol/plugin/TSObj.h"
#include "tsplugin/messages/AnswerRow.h"

namespace Ts {

// One of the columns F0, F1 ... of the result XML. Their numbers rise within a list; columns that are left out are
// written empty.
struct Column {
    Column(int itsNumber, CValue itsValue)
        : number(itsNumber)
        , value(std::move(itsValue))
    {
    }

    int number;
    CValue value;
};
using Columns = std::vector<Column>;

using RecordMaker = std::function<std::unique_ptr<CResultCache>(const CAnswerRow&)>;

// SortKey: by which the rows of an answer are sorted, the smallest key first. Rows with equal keys stay in the order of
// the answer.
using SortKey = std::tuple<std::int64_t, std::int64_t, View>;
using RowOrder = SortKey (*)(pugi::xml_node row);

SortKey NewestFirst(pugi::xml_node row);
SortKey NewestFillFirst(pugi::xml_node row);
SortKey ByStock(pugi::xml_node row);
SortKey FuturesThenOptions(pugi::xml_node row);

// RowTable: how the rows in one Data element of an answer become columns of the result XML and typed records.
struct RowTable {
    Columns columns, detailColumns;
    RecordMaker record;
    RowOrder order = nullptr;

    // A row that lacks one of these attributes is dropped, unless OnRecordFieldMissing returns true.
    std::vector<Attribute> required;
    bool (*OnRecordFieldMissing)(const CAnswerRow& row, std::optional<RequestEcho>& followUp) = nullptr;
    bool (*IsSound)(const CAnswerRow& row) = nullptr;  // tells whether a row can be used; if not, it is dropped
};

struct RowContext {
    const AccountList& accounts;
    const Row* tags;
    ILotUnits* lotUnits;
    RecordList& records;
};

// Turns the caller's row into the one to send. For an order, also adds its record to the list of results.
// Throws std::invalid_argument when the row cannot be sent.
using RowBuilder = std::function<Row(Row, const RowContext&)>;

// Writes the broker's answer into the record of the order that was sent.
using RecordCompleter = void (*)(CResultOrderBase&, const CAnswerRow&);

enum MessageFlag : unsigned {
    ToTradeServer = 1,
    StatusQuery = 2,  // asks for live orders, fills or positions
    MultiAccount = 4,
    MultiRow = 8,
    // a refusal by the broker becomes the error of the whole request, as the result has no column for it
    RefusedAsWhole = 16,
    Secrets = 32,  // the values or the answer are worth as much as a password, and are never logged
    Signed = 64,
    WithPassword = 128,
    Acts = 256,  // changes something at the broker, so an answer must say whether that was done
    Trade = ToTradeServer | Signed | WithPassword | Acts,
};

enum class AnswerForm {
    Rows,
    Summary,       // the answer has only one row
    Blocks,        // a Data element for each account group of a batch
    Sections,      // several Data elements, told apart by their Type; gives records only
    Text,          // the text of the whole answer
    Markup,        // the XML of the Data element, unchanged
    Certificates,  // reads the elements called CA that have a Type
    Nothing,       // the answer is not read, since the caller has stopped waiting for it
    TimedOut,      // the answer is not read, and the request ends with an error
};

struct CXMLParser {
    const char* page = nullptr;  // name without ".aspx"; null: the caller names the page
    unsigned flags = 0;
    RowTable rows;
    RowBuilder BuildRow;
    RecordCompleter complete = nullptr;
    AnswerForm form = AnswerForm::Rows;
    // One RowTable for each Type of Data element or, for AnswerForm::Blocks, for securities, futures and sub-brokerage.
    std::vector<RowTable> sections;
    Columns accountColumns;  // columns that are filled from the answer's Account element

    // Writes the whole body of the request, in place of the usual fields.
    CString (*BuildFormBody)(const AccountList&, const SignatureList&, const RowList&) = nullptr;

    const char* socketName = nullptr;  // name of a request that the caller carries himself; null: that of the page

    bool IsTradeRequest() const { return flags & ToTradeServer; }
    bool DoesAct() const { return flags & Acts; }
    bool IsStatusQuery() const { return flags & StatusQuery; }
    bool IsMultiAccount() const { return flags & MultiAccount; }
    bool IsMultiRow() const { return flags & MultiRow; }
    bool IsRefusedAsWhole() const { return flags & RefusedAsWhole; }
    bool HasSecrets() const { return flags & Secrets; }
    bool NeedsSignature() const { return flags & Signed; }
    bool NeedsPassword(int level) const;
};

// Commands of one market, given by their numbers, that all send `message`.
struct Command {
    int marketType = 0;
    std::vector<int> numbers;
    const CXMLParser* message = nullptr;
};

// Returns the messages of a command, in the order in which they are sent; a trade is always a single message. Empty
// when the command is unknown, or the service flags do not allow its market.
std::vector<const CXMLParser*> CreateMessageParsers(int serviceFlags, int marketType, int command);

// Functions that return the commands, each for one subject
std::vector<Command> OrderMessages();
std::vector<Command> StockQueries();
std::vector<Command> FuturesQueries();
std::vector<Command> AccountQueries();
std::vector<Command> FuturesMoneyMessages();
std::vector<Command> SubBrokerageQueries();
std::vector<Command> SubBrokerageMoneyMessages();

template <class Item>
std::vector<Item> operator+(std::vector<Item> first, const std::vector<Item>& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace Ts
