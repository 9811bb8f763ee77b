/*
 * Keeps CSV files up to date with quotes while a session lasts. A session opens the saved links as
 * sheets with their own symbols. Quote events put changed symbols into a waiting list, and a timer
 * takes some from its front and rewrites the files they belong to. New links are saved and then
 * opened in the same way. The list holds plain pointers into the sheets, so the two must be
 * cleared together.
 */
#include "settings/spreadsheet/MgrDde.h"

#include "app/StockMgrUtil.h"
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Directory.h"
#include "modules/spreadsheet/Spreadsheet.h"
#include "modules/utility/Frequency.h"

#include <set>

namespace {
constexpr UINT TIMER = 1;
}

const MessageMap CMgrDde::s_messages{&CWnd::s_messages,
                                     {{WM_QUOTE_EVENT, &CMgrDde::OnQuoteEvent}, {WM_TIMER, &CMgrDde::OnTimer}}};

CMgrDde::CMgrDde()
{
    CreateMessageWindow();
    SetQuoteLinkMaker([this](cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields) {
        return AddQuotes(title, symbols, fields);
    });
}

CMgrDde::~CMgrDde()
{
    EndSession();
    // The link maker holds a pointer to this object and must not outlive it.
    SetQuoteLinkMaker({});
    DestroyWindow();
}

void CMgrDde::StartSession()
{
    EndSession();
    for (LiveLink& link : LoadLiveLinks(GetConfig().GetUserDataFolder()))
        Open(std::move(link));
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    SetTimer(TIMER, std::max(GetAppIni().ddeAdviseMs, 100));
}

void CMgrDde::EndSession()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    KillTimer(TIMER);
    for (const auto& sheet : m_sheets)
        m_writer.Write(sheet->link.file, WithoutValues(TableOf(*sheet), !sheet->link.IsOfBars()));
    m_changed.clear();
    m_sheets.clear();
}

Result<> CMgrDde::AddQuotes(cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields)
{
    return Add({FreeFileName(title), symbols, fields});
}

Result<> CMgrDde::AddBars(cstr symbol, int frequency, int count)
{
    const CString title = symbol + "-" + CFrequencyUtility::GetKChartString(frequency);
    return Add({FreeFileName(title), {symbol}, {}, frequency, count});
}

Result<> CMgrDde::Add(LiveLink link)
{
    const Path folder = GetConfig().GetUserDataFolder();
    std::vector<LiveLink> links = LoadLiveLinks(folder);
    links.push_back(link);
    SaveLiveLinks(folder, links);
    Open(std::move(link));
    // Open has taken over the link, so it is read from the new sheet, which is the last one.
    return OpenLiveWorkbook(m_sheets.back()->link.file, TableOf(*m_sheets.back()));
}

// Subscribes the symbols of a link, and marks them as changed, so that the link's file is written soon. Links from
// older versions may contain the broker's codes instead of symbols.
void CMgrDde::Open(LiveLink link)
{
    auto sheet = std::make_unique<Sheet>(Sheet{std::move(link), {}});
    for (cstr id : sheet->link.symbols) {
        // Allocated singly, so that the pointers in m_changed stay valid when the vectors grow or
        // the symbol moves into its sheet.
        auto symbol = std::make_unique<CStockKey>();
        if (!symbol->Setup(id) && !symbol->Setup(NyDGetKeloID(Exchange::Any, id))) {
            // An empty place keeps the indices equal to those of link.symbols, on which QuoteTable
            // relies.
            sheet->symbols.push_back(nullptr);
            continue;
        }
        symbol->UpdateQuote();
        m_changed.emplace_back(sheet.get(), symbol.get());
        sheet->symbols.push_back(std::move(symbol));
    }
    m_sheets.push_back(std::move(sheet));
}

TextTable CMgrDde::TableOf(const Sheet& sheet)
{
    if (!sheet.link.IsOfBars()) {
        std::vector<const CStockKey*> symbols;
        for (const auto& symbol : sheet.symbols)
            symbols.push_back(symbol.get());
        return QuoteTable(sheet.link, symbols);
    }
    return sheet.symbols.empty() || !sheet.symbols.front()
               ? TextTable()
               : BarTable(*sheet.symbols.front(), sheet.link.frequency, sheet.link.barCount);
}

CString CMgrDde::FreeFileName(cstr title)
{
    const CString stem = IsPlainFileName(title) ? title : "quotes";
    CString name = stem;
    // If Tech.csv exists, this tries Tech-2 and then Tech-3. The number is added to the stem, so
    // that numbers do not pile up.
    for (int copy = 2; FileExists(LiveFolder() / (name + ".csv").c_str()); ++copy)
        name = fmt::format("{}-{}", stem, copy);
    return name;
}

void CMgrDde::OnQuoteEvent(int event, const NyDNotify* notice)
{
    for (const auto& sheet : m_sheets) {
        for (const auto& symbol : sheet->symbols) {
            if (!symbol)
                continue;
            const std::pair<Sheet*, const CStockKey*> change{sheet.get(), symbol.get()};
            // The symbol gets the event first, even if it already waits. One that waits keeps its
            // place, so frequent changes do not push it back.
            if (symbol->OnNyDSDataNotify(event, notice) && std::ranges::find(m_changed, change) == m_changed.end())
                m_changed.push_back(change);
        }
    }
}

void CMgrDde::OnTimer()
{
    // Takes at least one: with 50 waiting and a setting of 20, 20 are taken and 30 stay. The set
    // has the effect that a file with several of them is written once, with all its rows.
    const std::size_t count = std::min<std::size_t>(m_changed.size(), std::max(GetAppIni().ddeAdviseCount, 1));
    std::set<const Sheet*> sheets;
    for (std::size_t i = 0; i < count; ++i)
        sheets.insert(m_changed[i].first);
    m_changed.erase(m_changed.begin(), m_changed.begin() + static_cast<std::ptrdiff_t>(count));
    for (const Sheet* sheet : sheets)
        m_writer.Write(sheet->link.file, TableOf(*sheet));
}
