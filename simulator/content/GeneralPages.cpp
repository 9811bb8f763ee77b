// Pages about the program, and the map of the web pages.
#include "simulator/content/Company.h"

#include <json/json.h>

namespace Content {
namespace {

Html Guide(const char* title, const std::vector<std::pair<Html, Html>>& lines)
{
    Html rows;
    for (const auto& [keys, effect] : lines)
        rows += Html::Fill("<tr><th align=left width=180>{}</th><td>{}</td></tr>", keys, effect);
    return Heading(title) + Html::Fill("<table cellspacing=0>{}</table>", rows);
}

Reply Help(const Request&)
{
    return Document(
        "操作說明",
        Guide("直接輸入", {{"代碼或名稱 Enter", "在目前的頁面顯示該商品，例如 2330"},
                           {"頁碼 Enter", "開啟該頁；所有頁碼列在「功能導覽」的快捷頁碼"},
                           {"/999 Enter", "在港股的基本分析頁開啟港股分析"}})
            + Guide("功能鍵", {{"F1", "操作說明"},
                               {"F2、Esc", "上一頁"},
                               {"F3", "下一頁"},
                               {"F5", "重新整理"},
                               {"F7", "目前商品的走勢頁"},
                               {"F8", "目前商品的技術分析頁"},
                               {"F10", "作用欄框放大或還原"},
                               {"F11", "全螢幕而不顯示工具列；Esc 還原"},
                               {"F12", "首頁"},
                               {"Ins", "加入自選商品組合"},
                               {"數字鍵盤 + / -", "下一檔 / 上一檔"},
                               {"數字鍵盤 *", "走勢欄框的下一種內容"},
                               {"Ctrl+S", "儲存頁面"},
                               {"Ctrl+P", "列印"}})
            + Guide("在技術分析圖上", {{"PageUp / PageDown", "上一檔 / 下一檔"},
                                       {"數字鍵盤 + / -", "K線較寬 / 較窄"},
                                       {"F2", "查價"},
                                       {"F7", "增加副圖"},
                                       {"F8", "指標設定"},
                                       {"F12", "參數設定"}})
            + Paragraph("以上為鍵盤功能鍵「類型二」。系統參數的「進階」可改為「類型一」："
                        "技術分析圖的功能鍵與其他欄框相同，走勢欄框以空白鍵 / Backspace 切換內容，/999 改為 *999。"));
}

Reply Product(const Request&)
{
    return Document("產品說明",
                    Heading("模擬環境")
                        + Paragraph("行情、登入與券商都由程式內建的服務提供。公司名稱是真的，價格與財務數字都不是。")
                        + Paragraph(Link("/help", "操作說明")));
}

Json::Value MapNode(cstr id, cstr text, cstr address)
{
    Json::Value node;
    node["id"] = id;
    node["text"] = text;
    node["url"] = address.empty() ? "" : "http://[PELM.HTMLSERVER]" + address;
    return node;
}

Reply PageMap(const Request&)
{
    Json::Value company = MapNode("company", "公司資料", "");
    for (const auto& [mode, topic] : Topic::All())
        company["children"].append(MapNode(std::to_string(mode), topic->name,
                                           fmt::format("/pelmweb/velv3.aspx?modeid={}&b=[PELM.SYMBOL]", mode)));
    Json::Value root = MapNode("root", "", "");
    for (const Json::Value& node : {company, MapNode("industry", "相關產業", "/pelmweb/industry.aspx?b=[PELM.SYMBOL]"),
                                    MapNode("help", "操作說明", "/help"), MapNode("product", "產品說明", "/product")})
        root["children"].append(node);
    return {Json::writeString(Json::StreamWriterBuilder(), root), "application/json"};
}

const Page pages[] = {
    {"/help", Access::Anyone, Help},
    {"/product", Access::Anyone, Product},
    {"/z/xz/pagemapjsonkelo.velhtm", Access::Anyone, PageMap},
};

}  // namespace
}  // namespace Content
