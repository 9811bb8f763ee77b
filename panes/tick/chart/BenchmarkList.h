#pragma once

#include "platform/core/String.h"

// How other symbols are laid over the chart. The numbers are stored.
enum class BenchmarkKind { Relative, Absolute };

struct BenchmarkEntry {
    CString symbol;
    bool ticked = false;
    bool operator==(const BenchmarkEntry&) const = default;
};

// What one symbol is compared with. The user's ticks are kept with the symbol.
struct CTickBenchmarkList {
    static constexpr int USER_SLOTS = 5;

    static CTickBenchmarkList Load(cstr symbol);
    void Save(cstr symbol) const;

    std::vector<BenchmarkEntry>& GetOffered(BenchmarkKind ofKind)
    {
        return ofKind == BenchmarkKind::Relative ? relative : absolute;
    }
    bool OffersAny() const { return !relative.empty() || !absolute.empty(); }
    std::vector<CString> GetTickedSymbols() const;  // the ticked symbols of `kind`, each once

    BenchmarkKind kind = BenchmarkKind::Relative;
    std::vector<BenchmarkEntry> relative;
    std::vector<BenchmarkEntry> absolute;
    // the user's own symbols, drawn with the relative ones; unused slots are empty
    std::vector<BenchmarkEntry> own{USER_SLOTS};
};
