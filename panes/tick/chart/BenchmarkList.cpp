/*
 * Builds, stores and reads back the lists of symbols that one symbol can be compared with. Load
 * takes the offered symbols afresh and lays the stored ticks over them, while the user's own
 * symbols come from the store alone. Save writes one record for each list and one for the chosen
 * kind, under the names that Load reads. GetTickedSymbols then joins the ticked symbols of that
 * kind.
 */
#include "panes/tick/chart/BenchmarkList.h"

#include "market/RelatedSymbols.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockData.h"

namespace {

constexpr const char* STORED_RELATIVE = "Benchmark";
constexpr const char* STORED_ABSOLUTE = "Benchmark2";
constexpr const char* STORED_OWN = "BenchUsermark";
constexpr const char* STORED_KIND = "BenchmarkType";

// Texts and numbers are parallel lists: a text without a number at its index comes back unticked,
// and a missing record gives an empty list.
std::vector<BenchmarkEntry> LoadEntries(cstr symbol, cstr name)
{
    const StockData stored = fnStockDataGet(symbol, name).value_or(StockData());
    std::vector<BenchmarkEntry> entries;
    for (std::size_t index = 0; index < stored.texts.size(); ++index)
        entries.push_back({stored.texts[index], index < stored.numbers.size() && stored.numbers[index] == 1});
    return entries;
}

void SaveEntries(cstr symbol, cstr name, BenchmarkKind kind, const std::vector<BenchmarkEntry>& entries)
{
    StockData stored;
    stored.value = static_cast<int>(kind);
    for (const BenchmarkEntry& entry : entries) {
        stored.texts.push_back(entry.symbol);
        stored.numbers.push_back(entry.ticked);
    }
    fnStockDataSet(symbol, name, stored);
}

// A stored symbol that is no longer offered is dropped, and an offered one that was never stored
// keeps its default tick.
void ApplyTicks(const std::vector<BenchmarkEntry>& stored, std::vector<BenchmarkEntry>& offered)
{
    for (BenchmarkEntry& entry : offered) {
        if (const auto found = std::ranges::find(stored, entry.symbol, &BenchmarkEntry::symbol); found != stored.end())
            entry.ticked = found->ticked;
    }
}

}  // namespace

CTickBenchmarkList CTickBenchmarkList::Load(cstr symbol)
{
    CTickBenchmarkList loaded;
    for (const BenchmarkInfo& benchmark : NyDGetSymbolBenchmark(NyDGetSymbol(symbol)))
        loaded.relative.push_back({benchmark.id, benchmark.isTicked});
    for (cstr id : GetRelatedSymbolIDs(symbol, Relation::SameLevel))
        loaded.absolute.push_back({id, true});
    ApplyTicks(LoadEntries(symbol, STORED_RELATIVE), loaded.relative);
    ApplyTicks(LoadEntries(symbol, STORED_ABSOLUTE), loaded.absolute);
    loaded.own = LoadEntries(symbol, STORED_OWN);
    // Pads with empty entries or cuts, so that `own` has exactly USER_SLOTS entries.
    loaded.own.resize(USER_SLOTS);

    const std::optional<StockData> kind = fnStockDataGet(symbol, STORED_KIND);
    // With both lists filled, a stored 0 keeps Relative, while 1 or no record gives Absolute. With
    // only absolute symbols, even a stored 0 gives Absolute.
    if (!loaded.absolute.empty()
        && (loaded.relative.empty() || !kind || kind->value == static_cast<int>(BenchmarkKind::Absolute)))
        loaded.kind = BenchmarkKind::Absolute;
    return loaded;
}

void CTickBenchmarkList::Save(cstr symbol) const
{
    SaveEntries(symbol, STORED_RELATIVE, BenchmarkKind::Relative, relative);
    SaveEntries(symbol, STORED_ABSOLUTE, BenchmarkKind::Absolute, absolute);
    SaveEntries(symbol, STORED_OWN, BenchmarkKind::Relative, own);
    SaveEntries(symbol, STORED_KIND, kind, {});
}

std::vector<CString> CTickBenchmarkList::GetTickedSymbols() const
{
    std::vector<CString> symbols;
    const auto add = [&](const std::vector<BenchmarkEntry>& entries) {
        for (const BenchmarkEntry& entry : entries) {
            // A symbol that is both offered and added by the user counts once, at its first
            // position.
            if (entry.ticked && !entry.symbol.empty() && std::ranges::count(symbols, entry.symbol) == 0)
                symbols.push_back(entry.symbol);
        }
    };
    if (kind == BenchmarkKind::Absolute) {
        add(absolute);
    } else {
        add(relative);
        add(own);
    }
    return symbols;
}
