#pragma once

#include "simulator/broker/Event.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <stdexcept>

struct sqlite3;
struct sqlite3_stmt;

namespace Broker {

struct JournalError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The broker's events in an SQLite file, which one process has to itself. Every failure throws JournalError.
class CJournal {
public:
    explicit CJournal(const std::filesystem::path& file);

    // Writes all of the events or none. They are on the disk when the function returns.
    void Append(std::span<const Event> events);

    void Replay(const std::function<void(const Event&)>& apply);

    // When the last event happened; nothing if no event can be read.
    static std::optional<Moment> LastMoment(const std::filesystem::path& file);

    static bool IsInUse(const std::filesystem::path& file);

private:
    struct Closer {
        void operator()(sqlite3* database) const;
        void operator()(sqlite3_stmt* statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Closer>;

    void AddNewColumns();
    Statement Prepare(const std::string& sql);
    bool Step(sqlite3_stmt* statement);  // runs the statement up to its next row; false: no further row
    void Execute(const std::string& sql);

    std::unique_ptr<sqlite3, Closer> m_database;
    Statement m_insert;
};

}  // namespace Broker
