/*
 * Stores events as rows of one SQLite table and reads them back in the order in which they were
 * written. ForEachColumn is the single list of fields: the table definition, Bind and Read go
 * through it, so their columns agree by position. The constructor locks the file, creates or
 * extends the table and prepares the insert that Append reuses for each event. Replay checks the
 * file and hands the events over one by one; failures in Prepare, Step and Execute surface as
 * JournalError.
 */
#include "simulator/broker/Journal.h"

#include <map>
#include <sqlite3.h>

namespace Broker {
namespace {

// Calls `visit` with the name and the value of each column, to create, write or read the table. Names never change,
// because stored files have them.
template <class EventType, class Visit>
void ForEachColumn(EventType& event, Visit visit)
{
    const auto column = [&](const char* name, auto& value) { visit("", name, value); };
    column("kind", event.kind);
    column("date", event.when.date);
    column("time", event.when.time);
    column("account", event.request.account);
    column("oid", event.oid);
    column("trade_date", event.tradeDate);
    column("cid", event.request.cid);
    column("source", event.request.source);
    column("trade_type", event.request.tradeType);
    column("credit", event.request.credit);
    column("product", event.request.product);
    column("product2", event.request.product2);
    column("side", event.request.side);
    column("side2", event.request.side2);
    column("price_type", event.request.priceType);
    column("order_price", event.request.price);
    column("order_quantity", event.request.quantity);
    column("condition", event.request.condition);
    column("open_close", event.request.offset);
    column("market_maker", event.request.marketMaker);
    column("pay_type", event.request.payType);
    column("currency", event.currency);
    column("state", event.state);
    column("quantity", event.quantity);
    column("price", event.price);
    column("worst_price", event.limit);
    column("relief", event.relief);
    column("amount", event.amount);
    column("fee", event.fee);
    column("tax", event.tax);
    column("code", event.code);
    column("text", event.text);
    column("subject", event.subject);
    column("plan_kind", event.planKind);
    column("first_date", event.trigger.firstDate);
    column("last_date", event.trigger.lastDate);
    column("trigger_time", event.trigger.time);
    column("reach", event.trigger.reach);
    column("trigger_price", event.trigger.price);
    column("trigger_volume", event.trigger.volume);
    column("slice", event.trigger.slice);
    column("pause", event.trigger.pauseSecs);
    // The prefix keeps the names of the two legs apart from each other and from the event's own
    // columns, such as leg1_code, leg2_code and code.
    for (std::size_t i = 0; i < event.legs.size(); ++i) {
        const auto legColumn = [&](const char* name, auto& value) { visit(i == 0 ? "leg1_" : "leg2_", name, value); };
        auto& leg = event.legs[i];
        legColumn("code", leg.product.code);
        legColumn("name", leg.product.name);
        legColumn("kind", leg.product.kind);
        legColumn("lot_size", leg.product.lotSize);
        legColumn("multiplier", leg.product.multiplier);
        legColumn("strike", leg.product.strike);
        legColumn("last_date", leg.product.lastTradingDate);
        legColumn("currency", leg.product.currency);
        legColumn("side", leg.side);
        legColumn("book", leg.book);
        legColumn("may_close", leg.mayClose);
        legColumn("closing", leg.closing);
        legColumn("reserve", leg.reservePerUnit);
        legColumn("price", event.legPrices[i]);
        legColumn("tie", event.legTies[i]);
    }
}

template <class Value>
constexpr bool isText = std::is_same_v<std::decay_t<Value>, std::string>;

struct ColumnLists {
    std::string names, declarations, placeholders;
    std::map<std::string, std::string> declarationsByName;
};

ColumnLists ListColumns()
{
    ColumnLists lists;
    const Event any;
    ForEachColumn(any, [&](const std::string& prefix, const char* name, const auto& value) {
        const std::string comma = lists.names.empty() ? "" : ", ";
        // SQLite adds a NOT NULL column to an existing table only if it has a default that isn't
        // NULL. Older rows then read as an empty text or 0.
        const std::string declaration =
            prefix + name + (isText<decltype(value)> ? " TEXT NOT NULL DEFAULT ''" : " INTEGER NOT NULL DEFAULT 0");
        lists.names += comma + prefix + name;
        lists.declarations += comma + declaration;
        lists.placeholders += comma + "?";
        lists.declarationsByName[prefix + name] = declaration;
    });
    return lists;
}

void Bind(sqlite3_stmt* statement, const Event& event)
{
    // Parameters count from 1, result columns from 0, hence ++index here and index++ in Read.
    // SQLITE_STATIC makes SQLite use the text of the event without copying it, so the event must
    // stay unchanged until the statement has been stepped.
    int index = 0;
    ForEachColumn(event, [&](const char*, const char*, const auto& value) {
        if constexpr (isText<decltype(value)>)
            sqlite3_bind_text(statement, ++index, value.c_str(), static_cast<int>(value.size()), SQLITE_STATIC);
        else
            sqlite3_bind_int64(statement, ++index, static_cast<sqlite3_int64>(value));
    });
}

std::string TextAt(sqlite3_stmt* statement, int index)
{
    // The length is asked after the text, because sqlite3_column_text may convert the value first.
    // A NULL gives an empty string.
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, index));
    return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement, index))) : std::string();
}

// Relies on the query naming its columns in the order of ForEachColumn, starting at 0. The cast
// turns the stored integers back into enumerations, flags and numbers.
Event Read(sqlite3_stmt* statement)
{
    Event event;
    int index = 0;
    ForEachColumn(event, [&]<class Value>(const char*, const char*, Value& value) {
        if constexpr (isText<Value>)
            value = TextAt(statement, index++);
        else
            value = static_cast<Value>(sqlite3_column_int64(statement, index++));
    });
    return event;
}

}  // namespace

// sqlite3_close refuses to close while a statement is still prepared. m_insert is declared after
// m_database and is therefore finalized before it.
void CJournal::Closer::operator()(sqlite3* database) const
{
    sqlite3_close(database);
}

void CJournal::Closer::operator()(sqlite3_stmt* statement) const
{
    sqlite3_finalize(statement);
}

CJournal::CJournal(const std::filesystem::path& file)
{
    sqlite3* database = nullptr;
    const int opened = sqlite3_open(file.c_str(), &database);
    // SQLite usually hands out a handle even if opening fails, and it has to be closed too, so it
    // is owned before the result is checked.
    m_database.reset(database);
    if (opened != SQLITE_OK)
        throw JournalError(sqlite3_errstr(opened));
    // Nobody but the user may read the file, even if the folder is open to others. SQLite gives its further files the
    // same permissions.
    std::error_code ignored;
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                 ignored);

    const ColumnLists columns = ListColumns();
    // In exclusive mode the lock is kept between transactions, which IsInUse relies on. FULL syncs
    // the write-ahead log at each commit; without it a committed event could be lost in a power
    // failure.
    Execute("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
    // The insert leaves out the number, so SQLite assigns one more than the highest: 1, 2, 3 and
    // so on, as Replay expects.
    Execute("CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY, " + columns.declarations + ")");
    // Has to come before the insert is prepared, which names all columns and would fail on a file
    // that lacks some.
    AddNewColumns();
    m_insert = Prepare("INSERT INTO events (" + columns.names + ") VALUES (" + columns.placeholders + ")");
}

void CJournal::Append(std::span<const Event> events)
{
    Execute("BEGIN IMMEDIATE");
    try {
        for (const Event& event : events) {
            // A statement that has been stepped takes new values only after a reset.
            sqlite3_reset(m_insert.get());
            Bind(m_insert.get(), event);
            Step(m_insert.get());
        }
        Execute("COMMIT");
    } catch (const JournalError&) {
        // Calls SQLite directly instead of Execute, so a failing rollback can't replace the error
        // that is being passed on.
        sqlite3_exec(m_database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void CJournal::Replay(const std::function<void(const Event&)>& apply)
{
    if (const Statement check = Prepare("PRAGMA quick_check(1)"); Step(check.get()) && TextAt(check.get(), 0) != "ok")
        throw JournalError(TextAt(check.get(), 0));

    // The number follows the event's columns, so that their positions stay as Read counts them.
    const Statement select = Prepare("SELECT " + ListColumns().names + ", number FROM events ORDER BY number");
    const int numberColumn = sqlite3_column_count(select.get()) - 1;
    for (sqlite3_int64 expected = 1; Step(select.get()); ++expected) {
        // Rows 1, 2 and 4 would throw at the third one with "event 3 is missing", after the first
        // two have been applied.
        if (sqlite3_column_int64(select.get(), numberColumn) != expected)
            throw JournalError("event " + std::to_string(expected) + " is missing");
        apply(Read(select.get()));
    }
}

bool CJournal::IsInUse(const std::filesystem::path& file)
{
    sqlite3* opened = nullptr;
    sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READONLY, nullptr);
    const std::unique_ptr<sqlite3, Closer> database(opened);
    return sqlite3_exec(opened, "PRAGMA schema_version", nullptr, nullptr, nullptr) == SQLITE_BUSY;
}

std::optional<Moment> CJournal::LastMoment(const std::filesystem::path& file)
try {
    // The constructor would create a missing file, so its existence is checked first.
    if (std::error_code ignored; !std::filesystem::exists(file, ignored))
        return std::nullopt;
    CJournal journal(file);
    const Statement last =
        journal.Prepare("SELECT " + ListColumns().names + " FROM events ORDER BY number DESC LIMIT 1");
    return journal.Step(last.get()) ? std::optional(Read(last.get()).when) : std::nullopt;
} catch (const JournalError&) {
    return std::nullopt;  // a damaged file has no last moment; the broker reports the damage when he opens it
}

// AddNewColumns: a file of an older version lacks the columns that have been added since.
void CJournal::AddNewColumns()
{
    std::map<std::string, std::string> missing = ListColumns().declarationsByName;
    // What remains in the map are the columns that the file lacks. The statement ends with this
    // loop, so it is finalized before the table is altered.
    for (const Statement names = Prepare("SELECT name FROM pragma_table_info('events')"); Step(names.get());)
        missing.erase(TextAt(names.get(), 0));
    for (const auto& [name, declaration] : missing)
        Execute("ALTER TABLE events ADD COLUMN " + declaration);
}

CJournal::Statement CJournal::Prepare(const std::string& sql)
{
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(m_database.get(), sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
        throw JournalError(sqlite3_errmsg(m_database.get()));
    return Statement(statement);
}

bool CJournal::Step(sqlite3_stmt* statement)
{
    const int result = sqlite3_step(statement);
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        throw JournalError(sqlite3_errmsg(m_database.get()));
    return result == SQLITE_ROW;
}

void CJournal::Execute(const std::string& sql)
{
    if (sqlite3_exec(m_database.get(), sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw JournalError(sqlite3_errmsg(m_database.get()));
}

}  // namespace Broker
