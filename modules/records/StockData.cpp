// Format of the files: <StockData><Data Name="Benchmark"
// Value="0"><Text>TSE.TW</Text><Number>1</Number></Data></StockData>
#include "modules/records/StockData.h"

#include "modules/xml/XmlDoc.h"

namespace {

Path userFolder;

// Upper case makes "2330.tw" and "2330.TW" share the file 2330.TW.xml. A symbol that is no plain
// file name gives nullopt, and then nothing is read or written.
std::optional<Path> FileOf(cstr symbol)
{
    if (!IsPlainFileName(symbol))
        return std::nullopt;
    return (userFolder.empty() ? DataFolder() : userFolder) / "StockData" / (ToUpper(symbol) + ".xml");
}

// Without a match the result is a null node, which pugixml treats as false.
pugi::xml_node FindData(const CXmlDoc& document, cstr name)
{
    return document.GetRoot().find_child_by_attribute("Data", "Name", name.c_str());
}

}  // namespace

void SetStockDataFolder(const Path& userDataFolder)
{
    userFolder = userDataFolder;
}

std::optional<StockData> fnStockDataGet(cstr symbol, cstr name)
{
    const std::optional<Path> file = FileOf(symbol);
    CXmlDoc document;
    if (!file || !document.LoadSettingsFile(*file) || !FindData(document, name))
        return std::nullopt;

    const pugi::xml_node element = FindData(document, name);
    StockData data{element.attribute("Value").as_int()};
    // Texts and numbers are read in the order of their elements, so positions in the two lists
    // stay as they were stored.
    for (const pugi::xml_node text : element.children("Text"))
        data.texts.emplace_back(text.child_value());
    for (const pugi::xml_node number : element.children("Number"))
        data.numbers.push_back(number.text().as_int());
    return data;
}

bool fnStockDataSet(cstr symbol, cstr name, const StockData& data)
{
    const std::optional<Path> file = FileOf(symbol);
    if (!file)
        return false;
    CXmlDoc document;
    // A file that is absent or does not load is replaced by an empty document.
    if (!document.LoadSettingsFile(*file))
        document = CXmlDoc("StockData");

    // Removing the former entry keeps one entry per name, and the other names stay untouched. If
    // there is none, pugixml ignores the null node.
    document.GetRoot().remove_child(FindData(document, name));
    pugi::xml_node element = document.GetRoot().append_child("Data");
    element.append_attribute("Name") = name.c_str();
    element.append_attribute("Value") = data.value;
    for (cstr text : data.texts)
        element.append_child("Text").text() = text.c_str();
    for (const int number : data.numbers)
        element.append_child("Number").text() = number;
    return document.SaveSettingsFile(*file);
}
