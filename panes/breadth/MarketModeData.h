// The settings that all panes for a whole market have, and their fields in the settings sheet.
#pragma once

#include "panekit/framework/sheet/SettingsPages.h"

constexpr UINT IDS_SHOW_PANE_TITLE = 7502;  // 顯示欄框標題
constexpr UINT IDS_GENERAL_PAGE = 28430;    // 一般
constexpr UINT IDS_TABLE_PAGE = 28432;      // 表格
constexpr UINT IDS_LINE_WIDTH = 28439;      // 線寬
constexpr UINT IDS_SHOW_CHART = 28445;      // 顯示圖形
constexpr UINT IDS_SHOW_TABS = 28446;       // 顯示頁籤
constexpr UINT IDS_SHOW_TABLE = 28447;      // 顯示表格
constexpr UINT IDS_CHART_TYPE = 28448;      // 圖形種類
constexpr UINT IDS_CYCLE_SECONDS = 28449;   // 間隔秒數
constexpr UINT IDS_ROTATE = 43671;          // 輪播

constexpr Range LINE_WIDTHS{1, 5};
constexpr Range CYCLE_SECONDS{3, 180};
constexpr Range STORED_CYCLE_SECONDS{1, 3600};

class CMarketModeData : public CModeData {
public:
    bool m_showTitle = true;

protected:
    using CModeData::CModeData;
};

// Returns a check box of the settings sheet, which switches element `index` of the list `flags`.
template <class Data>
SettingField FlagField(UINT labelId, std::vector<int> Data::*flags, int index)
{
    return {SettingField::Kind::Check, labelId,
            [=](const CModeData& data) { return (static_cast<const Data&>(data).*flags).at(index); },
            [=](CModeData& data, const SettingValue& value) {
                (static_cast<Data&>(data).*flags).at(index) = std::get<int>(value);
            }};
}
