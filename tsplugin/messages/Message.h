// A message is one page of the broker: how a row is sent to it, and how its answer is read.
#pragma once

#include "tsplugin/TSObj.h"
#include "tsplugin/messages/AnswerRow.h"

namespace Ts {

using Columns = std::vector<CValue>;  // F0, F1 ... of the result XML
using RecordMaker = std::function<std::unique_ptr<CResultCache>(const CAnswerRow&)>;

// Rows are sorted by rising keys; equal ones keep the order of the answer.
using SortKey = std::tuple<std::int64_t, std::int64_t, View>;
using RowOrder = SortKey (*)(pugi::xml_node row);

SortKey NewestFirst(pugi::xml_node row);
SortKey NewestFillFirst(pugi::xml_node row);
SortKey ByStock(pugi::xml_node row);
SortKey FuturesThenOptions(pugi::xml_node row);

// The rows of one Data element.
struct RowTable {
    Columns columns, detailColumns;
    RecordMaker record;
    RowOrder order = nullptr;
};

struct RowContext {
    const AccountList& accounts;
    const Row* tags;
    ILotUnits* lotUnits;
    RecordList& records;
};

// Turns the caller's row into the one to send; an order leaves its record in the list.
// Throws std::invalid_argument when the row cannot be sent.
using RowBuilder = std::function<Row(Row, const RowContext&)>;

// Writes the broker's word into the record of the order that was sent.
using RecordCompleter = void (*)(CResultAnyOrder&, const CAnswerRow&);

enum MessageFlag : unsigned {
    Trade = 1,        // signed, with the password, to the server for trades
    StatusQuery = 2,  // of live orders, fills or positions
    MultiAccount = 4,
    MultiRow = 8,
};

enum class AnswerForm {
    Rows,
    Summary,   // the only row
    Blocks,    // a Data element for each account group of a batch
    Sections,  // several Data elements, told apart by their Type; gives records only
    Text,      // the text of the whole answer
    Markup,    // the Data element as it is
};

struct Message {
    int marketType = 0;
    std::vector<int> commands;
    const char* page = nullptr;  // without ".aspx"; null: the caller names it
    unsigned flags = 0;
    RowTable rows;
    RowBuilder buildRow;
    RecordCompleter complete = nullptr;
    AnswerForm form = AnswerForm::Rows;
    std::vector<RowTable> sections;  // by Type; of blocks: securities, futures

    bool Is(MessageFlag flag) const { return (flags & flag) != 0; }
};

// Those of one command, in the order in which they are sent. A trade is always a single one.
// None when the command is not known, or the service flags do not allow its market.
std::vector<const Message*> FindMessages(int serviceFlags, int marketType, int command);

// The catalogue, by family
std::vector<Message> OrderMessages();
std::vector<Message> StockQueries();
std::vector<Message> FuturesQueries();

template <class Item>
std::vector<Item> operator+(std::vector<Item> first, const std::vector<Item>& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace Ts
