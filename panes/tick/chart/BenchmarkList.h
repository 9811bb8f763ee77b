#pragma once

#include "platform/core/String.h"

// How other symbols are drawn into the chart. Files store the numbers.
enum class BenchmarkKind { Relative, Absolute };

struct BenchmarkEntry {
    CString symbol;
    bool ticked = false;
    bool operator==(const BenchmarkEntry&) const = default;
};

// The symbols that one symbol can be compared with. The user's choice is stored for each symbol.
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
    // symbols that the user has added, drawn like the relative ones; empty: not used
    std::vector<BenchmarkEntry> own{USER_SLOTS};
};
