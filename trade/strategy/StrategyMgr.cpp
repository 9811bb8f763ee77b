/*
 * Keeps a user's tracked strategies in memory and in an XML file. GetStrategyMgr hands out one
 * shared store per user folder, and its constructor reads the file once. Callers then change the
 * records through the pointers and references that the Find methods return, and must call Save,
 * which writes the whole list again and tells the listeners. Keys are made unique while loading,
 * so that a key leads to one strategy.
 */
#include "trade/strategy/StrategyMgr.h"

#include "app/settings/Config.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/xml/XmlDoc.h"
#include "platform/settings/FileProblems.h"

#include <cmath>
#include <random>

namespace {

constexpr const char *rootName = "V3Strategys", *fileName = "StrategyHistory.xml";
constexpr int mostContracts = 1'000'000;

std::optional<CStrategyHistoryRec> ReadRecord(pugi::xml_node element)
{
    const auto number = [](pugi::xml_node node, const char* name) {
        // Text such as "nan" or "inf" must not get into later sums, so it is read as 0.
        const double value = ToDouble(node.attribute(name).value());
        return std::isfinite(value) ? value : 0;
    };
    CStrategyHistoryRec record{element.attribute("Key").value(), element.attribute("CreateDate").as_int(),
                               number(element, "Profit"), number(element, "Loss")};
    for (const pugi::xml_node unit : element.children()) {
        if (unit.type() == pugi::node_element)
            record.units.push_back({unit.attribute("ProdID").value(),
                                    std::clamp(unit.attribute("Vol").as_int(), -mostContracts, mostContracts),
                                    number(unit, "Price"), unit.attribute("CID").value(),
                                    unit.attribute("Account").value()});
    }
    // A strategy without units is dropped here, and so is missing from the file after the next
    // Save.
    return record.units.empty() ? std::nullopt : std::optional(record);
}

void WriteRecord(const CStrategyHistoryRec& record, pugi::xml_node element)
{
    // Three decimals are kept, so a price of 123.4567 comes back as 123.457 after a restart.
    const auto text = [](double value) { return fmt::format("{:.3f}", value); };
    element.append_attribute("Key") = record.key.c_str();
    element.append_attribute("CreateDate") = record.createDate;
    element.append_attribute("Profit") = text(record.profit).c_str();
    element.append_attribute("Loss") = text(record.loss).c_str();
    for (const CStrategyUnit& unit : record.units) {
        pugi::xml_node child = element.append_child("Unit");
        child.append_attribute("ProdID") = unit.prodId.c_str();
        child.append_attribute("Vol") = unit.vol;
        child.append_attribute("Price") = text(unit.price).c_str();
        // Empty ids are left out. ReadRecord gets an empty text for a missing attribute, so the
        // unit comes back the same.
        if (!unit.cid.empty())
            child.append_attribute("CID") = unit.cid.c_str();
        if (!unit.accountId.empty())
            child.append_attribute("Account") = unit.accountId.c_str();
    }
}

// Moves the file that older versions shared among all users to the first user who logs in.
void TakeSharedFile(const Path& personFolder)
{
    const Path shared = GetConfig().GetUserDataFolder() / fileName;
    std::error_code failure;  // ignored: if the file can't be moved now, this is tried again later
    // The file is moved only for a logged-in user who has no history yet, because a rename could
    // replace an existing one.
    if (!TradeHub()->GetTradeUser().empty() && FileExists(shared) && !FileExists(personFolder / fileName)
        && MakeFolders(personFolder))
        std::filesystem::rename(shared, personFolder / fileName, failure);
}

}  // namespace

// Makes a random key of 32 hexadecimal digits in groups of 8, 4, 4, 4 and 12. The last group is
// made of a 16-bit and a 32-bit number.
CString NewKey()
{
    static std::random_device random;
    const auto word = [] { return random() & 0xFFFF; };
    return fmt::format("{:08X}-{:04X}-{:04x}-{:04X}-{:04X}{:08X}", random(), word(), word(), word(), word(), random());
}

CStrategyMgr::CStrategyMgr(const Path& folder)
    : m_file(folder / fileName)
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(m_file))
        return;
    if (document.GetRootNodeName() != rootName) {
        ReportDamagedFile(m_file, "no strategy history");
        return;
    }
    for (const pugi::xml_node element : document.GetRoot().children()) {
        if (auto record = ReadRecord(element)) {
            // The first record with a key keeps it, and later duplicates get a new one. New keys
            // reach the file only with the next Save.
            if (record->key.empty() || FindByKey(record->key))
                record->key = NewKey();
            m_records.push_back(std::move(*record));
        }
    }
}

// The pointer leads into m_records. Adding or removing a strategy can make it invalid, so don't
// keep it across such calls.
CStrategyHistoryRec* CStrategyMgr::FindByKey(cstr key)
{
    const auto found = std::ranges::find(m_records, key, &CStrategyHistoryRec::key);
    return found != m_records.end() ? &*found : nullptr;
}

CStrategyHistoryRec& CStrategyMgr::FindOrAddStrategy(cstr key, int createDate)
{
    // A known strategy keeps its date, and `createDate` is ignored. An empty key matches no
    // record, so each call with one adds a strategy under a new key.
    if (CStrategyHistoryRec* known = FindByKey(key))
        return *known;
    m_records.push_back({key.empty() ? NewKey() : key, createDate});
    return m_records.back();
}

void CStrategyMgr::RemoveByKey(cstr key)
{
    std::erase_if(m_records, [&](const CStrategyHistoryRec& record) { return record.key == key; });
}

// Searches the units of all strategies. `cid` must not be empty, as it would match the first unit
// that was stored without one.
CStrategyUnit* CStrategyMgr::FindOrder(cstr cid)
{
    for (CStrategyHistoryRec& record : m_records) {
        if (const auto found = std::ranges::find(record.units, cid, &CStrategyUnit::cid); found != record.units.end())
            return &*found;
    }
    return nullptr;
}

bool CStrategyMgr::Save()
{
    CXmlDoc document(rootName);
    for (const CStrategyHistoryRec& record : m_records)
        WriteRecord(record, document.GetRoot().append_child("V3Strategy"));
    const bool isSaved = document.SaveSettingsFile(m_file);
    // Listeners are told even if saving failed, because the records in memory have changed anyway.
    m_listeners.Send(WM_STRATEGIES_CHANGED, 0, 0);
    return isSaved;
}

// Returns the user's store. It is deleted when nobody uses it any more, because its file always contains the latest
// state.
std::shared_ptr<CStrategyMgr> GetStrategyMgr()
{
    // Weak pointers let a store go with its last user, while windows that are open at the same
    // time share one store and can't overwrite each other's changes.
    static std::map<Path, std::weak_ptr<CStrategyMgr>> stores;
    const Path folder = GetConfig().GetPersonFolder(TradeHub()->GetTradeUser());
    std::shared_ptr<CStrategyMgr> store = stores[folder].lock();
    if (!store) {
        // This must come before the store is made, since its constructor reads the file from the
        // user's folder.
        TakeSharedFile(folder);
        stores[folder] = store = std::make_shared<CStrategyMgr>(folder);
    }
    return store;
}
