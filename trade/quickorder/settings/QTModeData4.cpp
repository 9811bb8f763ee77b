/*
 * Reads and writes the settings of the quick order windows as XML, driven by one table that ties
 * attribute names to members, so loading and saving use the same names. Loading starts from
 * default-constructed settings and overwrites a member only with a stored value that passes its
 * checks. For a user, two files are loaded and merged: the shared one supplies the base, and the
 * personal one then replaces how he orders. Saving writes the same full text to both files, and
 * the next load decides which parts of each count.
 */
#include "trade/quickorder/settings/QTModeData4.h"

#include "app/settings/Config.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeColor.h"
#include "modules/xml/AttrText.h"
#include "modules/xml/XmlDoc.h"
#include "platform/core/Encoding.h"
#include "platform/settings/FileProblems.h"
#include "trade/mit/MITTask.h"

#include <variant>

namespace {

using Data = CQTModeData4;

// The type of the member pointer selects the ReadValue and TextOf overloads, so a new kind of
// setting needs a variant alternative and both conversions.
struct Attribute {
    const char* name;
    std::variant<bool Data::*, int Data::*, CString Data::*, std::vector<int> Data::*, std::vector<CString> Data::*>
        member;
    // Checked for int members only. FontSize allows 0 to 3, for instance, so a stored 9 leaves the
    // default 1 in place.
    int least = INT_MIN, most = INT_MAX;  // smallest and largest value allowed
};

// The name is handed to pugixml through data(), so it must be a literal or other text that ends
// with a null character.
struct Element {
    std::string_view name;
    std::vector<Attribute> attributes;
};

constexpr std::string_view colorSetName = "ColorSet";

// Elements and attributes are written in this order. Renaming an entry makes values in existing
// files unreadable under the old name, and they then fall back to their defaults.
const Element elements[] = {
    {"Normal",
     {{"DblClk", &Data::dblClk},
      {"ShowCom", &Data::noConfirmation},
      {"RBtnDel", &Data::rBtnDel},
      {"LockMatchPrice", &Data::lockMatchPrice},
      {"SpreadOrder", &Data::spreadOrder},
      {"SpreadPt", &Data::spreadPt, 1, Data::mostSpreadPt},
      {"SpreadNum", &Data::spreadNum, 1, Data::mostSpreadNum},
      {"SideBar", &Data::sideBar},
      {"TopMost", &Data::topMost},
      {"Vol", &Data::volList},
      {"FiveCenter", &Data::fiveCenter}}},
    {"LastStock",
     {{"LastDeal", &Data::lastDeal},
      {"LastProdID", &Data::lastProdId},
      {"LastVol", &Data::lastVol},
      {"LastOffset", &Data::lastOffset},
      {"LastCond", &Data::lastCond},
      {"LastTT", &Data::lastTT},
      {"LastOT", &Data::lastOT},
      {"LastAccount", &Data::lastAccount}}},
    {"Key", {{"Enable", &Data::keyEnable}, {"Check", &Data::keyList}}},
    {"DLG",
     {{"Show", &Data::show},
      {"XPT", &Data::left, INT16_MIN, INT16_MAX},
      {"YPT", &Data::top, INT16_MIN, INT16_MAX},
      {"CX", &Data::width, 0, INT16_MAX},
      {"CY", &Data::height, 0, INT16_MAX}}},
    {colorSetName, {{"FontSize", &Data::fontSize, 0, Data::fontSizeCount - 1}}},
    {"FiveProd", {{"ProdID", &Data::fiveProd}}},
    {"ProdList", {{"ProdID", &Data::prodList}}},
    {"MIT",
     {{"Enable", &Data::mitEnable},
      {"BuyPrice", &Data::mitBuyPrice, MITPriceCode::MarketWithRange, MITPriceCode::MostTicks},
      {"SellPrice", &Data::mitSellPrice, MITPriceCode::MarketWithRange, MITPriceCode::MostTicks}}},
};

// Text that can't be read leaves the value as it was, which during loading means the default.
template <class Value>
void ReadValue(cstr text, const Attribute&, Value& value)
{
    value = AttrText<Value>::Read(text).value_or(value);
}

void ReadValue(cstr text, const Attribute& attribute, int& value)
{
    if (const auto number = ParseNumber<int>(text); number && *number >= attribute.least && *number <= attribute.most)
        value = *number;
}

// Replaces the whole list, so an attribute that is present but empty gives an empty list, while a
// missing attribute keeps the default one.
void ReadValue(cstr text, const Attribute&, std::vector<CString>& symbols)
{
    symbols = Split(text, ',', EmptyParts::Skip);
}

template <class Value>
CString TextOf(const Value& value)
{
    return AttrText<Value>::Write(value);
}

CString TextOf(const std::vector<CString>& symbols)
{
    return Join(symbols, ",");
}

CString Escaped(CString text)
{
    // The ampersand must come first; otherwise the "&lt;" made from "<" would turn into
    // "&amp;lt;". Apostrophes matter because ToXml puts values between single quotes.
    text.Replace("&", "&amp;");
    text.Replace("<", "&lt;");
    text.Replace("'", "&apos;");
    return text;
}

void Load(Data& data, pugi::xml_node node)
{
    for (const Element& element : elements) {
        for (const Attribute& attribute : element.attributes) {
            // A missing element yields a null node and that yields a null attribute, so absent
            // settings are skipped without a separate check.
            if (const pugi::xml_attribute stored = node.child(element.name.data()).attribute(attribute.name))
                std::visit([&](auto member) { ReadValue(stored.value(), attribute, data.*member); }, attribute.member);
        }
    }
    // A stored "4,0,-3" becomes {4}; the ranges in the table don't cover lists.
    std::erase_if(data.volList, [](int quantity) { return quantity <= 0; });
    for (const pugi::xml_node item : node.child(colorSetName.data()).children()) {
        const auto index = ParseNumber<std::size_t>(item.attribute("Index").value());
        const auto ground = AttrText<COLORREF>::Read(item.attribute("BKColor").value());
        const auto text = AttrText<COLORREF>::Read(item.attribute("FnColor").value());
        // An item counts only as a whole: if its index is outside 0 to 13 or one of its colours
        // can't be read, both default colours stay.
        if (index && *index < data.colors.size() && ground && text)
            data.colors[*index] = {*ground, *text};
    }
}

CString ColorItemsXml(const Data& data)
{
    CString xml;
    // Colours are written as signed numbers, so the special value 0xFFFFFFFE appears as -2.
    for (int index = 0; const LadderInk ink : data.colors)
        xml += fmt::format("\t\t<Item Index='{}' BKColor='{}' FnColor='{}' />\n", index++, static_cast<int>(ink.ground),
                           static_cast<int>(ink.text));
    return xml;
}

CString ToXml(const Data& data, int index)
{
    CString xml = fmt::format("<QTModeData Index='{}' >\n", index);
    for (const Element& element : elements) {
        xml += fmt::format("\t<{} ", element.name);
        for (const Attribute& attribute : element.attributes) {
            const CString text = std::visit([&](auto member) { return TextOf(data.*member); }, attribute.member);
            xml += fmt::format("{}='{}' ", attribute.name, Escaped(text));
        }
        xml += element.name == colorSetName ? ">\n" + ColorItemsXml(data) + "\t</ColorSet>\n" : "/>\n";
    }
    return xml + "</QTModeData>\n";
}

}  // namespace

LadderInk GetDefaultInk(LadderColor item)
{
    // One entry per LadderColor, in the order of that enumeration. A part inserted there needs its
    // number at the same position here.
    constexpr int tradeColors[] = {55, 55, 57, 59, 59, 63, 64, 65, 66, 50, 51, 51, 54, 51};
    return {GetColor(tradeColors[static_cast<int>(item)]), RGB(0, 0, 0)};
}

CQTModeData4::CQTModeData4()
{
    for (int item = 0; LadderInk & ink : colors)
        ink = GetDefaultInk(LadderColor{item++});
}

void CQTModeData4::CopySharedFrom(const CQTModeData4& source)
{
    dblClk = source.dblClk;
    rBtnDel = source.rBtnDel;
    noConfirmation = source.noConfirmation;
    // Takes the effective value: if the source has both spreadOrder and keyEnable on, the copy
    // gets spreadOrder off, and it stays off even when the keys are disabled later.
    spreadOrder = source.GetSpreadOrder();
    spreadPt = source.spreadPt;
    spreadNum = source.spreadNum;
    keyEnable = source.keyEnable;
    keyList = source.keyList;
}

// Colours, font size, position, size and the display switches such as sideBar are left as they
// are. A new setting that concerns how a user orders must be added here or in CopySharedFrom, or
// it will come from the shared file.
void CQTModeData4::TakePersonal(const CQTModeData4& person)
{
    CopySharedFrom(person);
    volList = person.volList;
    mitEnable = person.mitEnable;
    mitBuyPrice = person.mitBuyPrice;
    mitSellPrice = person.mitSellPrice;
    prodList = person.prodList;
    lastDeal = person.lastDeal;
    lastProdId = person.lastProdId;
    lastAccount = person.lastAccount;
    lastVol = person.lastVol;
    lastOffset = person.lastOffset;
    lastCond = person.lastCond;
    lastTT = person.lastTT;
    lastOT = person.lastOT;
}

int CQTModeData4::GetMITPrice(char side) const
{
    return side == NyT_BS::Buy ? mitBuyPrice : mitSellPrice;
}

bool CQTModeData4::IsKeyActive(int function) const
{
    return keyEnable && std::ranges::count(keyList, function) > 0;
}

// Returns the colours of a part of the ladder. Some files contain special values from other colour lists; the default
// colours replace these.
LadderInk CQTModeData4::GetItemColor(LadderColor item) const
{
    constexpr COLORREF highest = RGB(255, 255, 255);
    const LadderInk ink = colors[static_cast<int>(item)];
    // Ground and text are replaced independently, so one special value doesn't discard a normal
    // colour beside it.
    return {ink.ground <= highest ? ink.ground : GetDefaultInk(item).ground,
            ink.text <= highest ? ink.text : GetDefaultInk(item).text};
}

int CQTModeData4::GetFontPixels() const
{
    constexpr int pixels[fontSizeCount] = {20, 15, 12, 11};
    // fontSize is used as an index without a check and must be 0 to 3; loading ensures this for
    // values from the file.
    return pixels[fontSize];
}

QuickTradeSettings LoadQuickTradeSettings(const Path& file)
{
    QuickTradeSettings settings;
    CXmlDoc document;
    document.LoadSettingsFile(file);
    // Windows without a node keep their defaults, and an index of 10 or more is ignored. If two
    // nodes have the same index, the later one overwrites the attributes it contains.
    for (const pugi::xml_node node : document.GetRoot().children("QTModeData")) {
        if (const auto index = ParseNumber<std::size_t>(node.attribute("Index").value());
            index && *index < settings.size())
            Load(settings[*index], node);
    }
    return settings;
}

void SaveQuickTradeSettings(const QuickTradeSettings& settings, const Path& file)
{
    CString xml = "<?xml version='1.0' encoding='big5' ?>\n<Result>\n";
    for (int index = 0; const CQTModeData4& data : settings)
        xml += ToXml(data, index++);
    WriteFileOrReport(file, ToBig5Xml(xml + "</Result>"));
}

QuickTradeFiles QuickTradeFiles::OfTradeUser()
{
    constexpr const char* fileName = "QTBarSetting.xml";
    return {GetConfig().GetUserDataFolder() / fileName,
            GetConfig().GetPersonFolder(TradeHub()->GetTradeUser()) / fileName};
}

QuickTradeSettings QuickTradeFiles::Load() const
{
    QuickTradeSettings settings = LoadQuickTradeSettings(shared);
    // If the personal file is missing, this holds defaults, and TakePersonal then puts these over
    // the shared values. A new user therefore starts with the default way of ordering, not with
    // that of the previous user.
    const QuickTradeSettings own = LoadQuickTradeSettings(person);
    for (std::size_t index = 0; index < settings.size(); ++index)
        settings[index].TakePersonal(own[index]);
    return settings;
}

void QuickTradeFiles::Save(const QuickTradeSettings& settings) const
{
    SaveQuickTradeSettings(settings, person);
    SaveQuickTradeSettings(settings, shared);
}
