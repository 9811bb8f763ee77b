/*
 * Turns the XML text of a broker's file into a BrokerConfig. The tables at the top pair attribute
 * names with fields, and the templates below apply them to one element or to a series of elements
 * with IDs. Lists of codes with texts have readers of their own. Parse loads the document, then
 * calls these readers on the root and its direct children. Text that does not load as XML is the
 * one error it reports.
 */
#include "modules/trade/logic/BrokerConfig.h"

#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"

namespace {

const SettingsTable<BrokerConfig> generalRows{
    {"TradeBarType", &BrokerConfig::tradeBarType},
    {"CreditType", &BrokerConfig::creditType},
    {"Simulation", &BrokerConfig::isSimulation},
    {"StockPriceChange", &BrokerConfig::changesStockPrices},
    {"CAWarningDays", &BrokerConfig::certificateWarningDays},
    {"TradeExe", &BrokerConfig::tradeExe},
    {"SymbolTypes", &BrokerConfig::symbolTypes},
    {"TradeBarSeq", &BrokerConfig::tradeBarOrder},
};

const SettingsTable<TradeDefaultSetting> defaultRows{
    {"LongLivedOrders", &TradeDefaultSetting::hasLongLivedOrders},
    {"Value", &TradeDefaultSetting::value},
    {"FuturesDayTrade", &TradeDefaultSetting::hasFuturesDayTrade},
    {"LoginAfterPasswordChange", &TradeDefaultSetting::logsInAfterPasswordChange},
    {"PositionQuery", &TradeDefaultSetting::positionQueryValue},
};

const SettingsTable<TradeBarSetting> tradeBarRows{
    {"MaxVolume", &TradeBarSetting::maxVolume},
    {"Conditions", &TradeBarSetting::conditions},
    {"Offsets", &TradeBarSetting::offsets},
    {"LimitResetsFOK", &TradeBarSetting::limitResetsFok},
    {"LimitResetsIOC", &TradeBarSetting::limitResetsIoc},
};

// Flags is one number that adds up ReportFlag bits: "129" is 0x81, so Order (0x01) and Failed
// (0x80).
const SettingsTable<CActReportInfo> reportRows{
    {"Code", &CActReportInfo::code}, {"Flags", &CActReportInfo::flags}, {"Text", &CActReportInfo::text},
    {"Show", &CActReportInfo::show}, {"Link", &CActReportInfo::link},
};

// Serves both the Message and the Footer elements, so a new row here extends both.
const SettingsTable<BrokerMessage> messageRows{
    {"Url", &BrokerMessage::url},
    {"Html", &BrokerMessage::html},
    {"Width", &BrokerMessage::width},
    {"Height", &BrokerMessage::height},
};

const SettingsTable<ViewSetting> viewRows{
    {"Kind", &ViewSetting::kind},   {"Option", &ViewSetting::option},   {"Url", &ViewSetting::address},
    {"Width", &ViewSetting::width}, {"Param", &ViewSetting::parameter}, {"Height", &ViewSetting::height},
};

const SettingsTable<AddInSetting> addInRows{
    {"Version", &AddInSetting::version},
    {"ForceUpdate", &AddInSetting::isForced},
};

template <class Record>
Record Read(const SettingsTable<Record>& rows, pugi::xml_node element)
{
    // Starts from the defaults in the record's declaration. A file without a TradeDefault element
    // skips the load and gets exactly these.
    Record record;
    if (element)
        rows.Load(record, *CXmlAttrSet::Create(element, CXmlAttrSet::Access::Read));
    return record;
}

template <class Record>
std::map<int, Record> ReadNumbered(const SettingsTable<Record>& rows, pugi::xml_node root, const char* name)
{
    // If an ID occurs twice, the later element replaces the whole record and nothing is merged. An
    // element without an ID is filed under 0.
    std::map<int, Record> records;
    for (const pugi::xml_node element : root.children(name))
        records[element.attribute("ID").as_int()] = Read(rows, element);
    return records;
}

CString CodeOf(pugi::xml_node element)
{
    return element.attribute("Code").value();
}

CString TextOf(pugi::xml_node element)
{
    return element.attribute("Text").value();
}

// The braces build whatever the map holds from one text, so this serves plain strings as well as
// CSourceInfo and CTradeUnitConverter. The last text wins for a repeated code.
template <class Map>
void ReadTexts(Map& texts, pugi::xml_node root, const char* name)
{
    for (const pugi::xml_node element : root.children(name))
        texts[CodeOf(element)] = {TextOf(element)};
}

// Keeps the order of the file, and keeps repeated codes too, unlike ReadTexts.
template <class Record>
void ReadNames(std::vector<Record>& records, pugi::xml_node root, const char* name)
{
    for (const pugi::xml_node element : root.children(name))
        records.push_back({CodeOf(element), TextOf(element)});
}

// Gives each kind in a group its own copy of the group's reports and sources: with Kinds="1,4" a
// report is stored under both 1 and 4. If several groups name the same kind, their reports are
// appended in file order, while a later source replaces an earlier one with the same code.
void ReadReports(BrokerConfig& config, pugi::xml_node root)
{
    for (const pugi::xml_node group : root.children("Reports")) {
        for (cstr kind : Split(group.attribute("Kinds").value(), ',')) {
            for (const pugi::xml_node report : group.children("Report"))
                config.reports[ToInt(kind)].push_back(Read(reportRows, report));
            ReadTexts(config.sources[ToInt(kind)], group, "Source");
        }
    }
}

}  // namespace

Result<BrokerConfig> BrokerConfig::Parse(std::string_view xml)
{
    CXmlDoc document;
    if (const Result<> loaded = document.LoadString(xml); !loaded)
        return loaded.error();
    const pugi::xml_node root = document.GetRoot();

    // Must come first, because it creates the whole object; the other readers then fill in its
    // members.
    BrokerConfig config = Read(generalRows, root);
    config.defaults = Read(defaultRows, root.child("TradeDefault"));
    config.tradeBars = ReadNumbered(tradeBarRows, root, "TradeBar");
    config.messages = ReadNumbered(messageRows, root, "Message");
    config.footers = ReadNumbered(messageRows, root, "Footer");
    config.views = ReadNumbered(viewRows, root, "View");
    config.addIns = ReadNumbered(addInRows, root, "AddIn");
    ReadReports(config, root);
    ReadNames(config.currencies, root, "Currency");
    ReadNames(config.exchanges, root, "Exchange");
    ReadTexts(config.unitConverters, root, "SmallUnit");
    ReadTexts(config.extras, root, "Extra");
    ReadTexts(config.info, root, "Info");
    ReadTexts(config.marketMakers, root, "MarketMaker");
    ReadTexts(config.disposalNotices, root, "Disposal");
    // The second pass over the market makers. The presence of Products decides, since
    // GetMarketMakersOf takes a maker without an entry as trading all stocks. So a maker without
    // the attribute must not get an empty list here.
    for (const pugi::xml_node maker : root.children("MarketMaker")) {
        if (const pugi::xml_attribute products = maker.attribute("Products"))
            config.madeProducts[CodeOf(maker)] = Split(products.value(), ',');
    }
    // Keeps each child as XML text under its element name. A TradeDefault in here does not mix
    // with the one read above, which is a direct child of the root.
    for (const pugi::xml_node element : root.child("ExtraXml").children())
        config.extraXml[element.name()] = XmlTextOf(element);
    if (const pugi::xml_node layout = root.child("HomeLayout").child("GroupDoc"))
        config.homeLayout = XmlTextOf(layout);
    const pugi::xml_node special = root.child("SpecialMessages");
    // Needs no check for a missing element: a null node in pugixml yields an empty code and a
    // width of 0.
    config.specialMessages = {CodeOf(special), special.attribute("KeyWidth").as_int()};
    return config;
}
