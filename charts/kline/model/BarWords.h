#pragma once

#include "platform/core/Types.h"

constexpr UINT IDS_BAR_TIME = 39003;    // 時間
constexpr UINT IDS_BAR_SYMBOL = 39016;  // 商品名稱
constexpr UINT IDS_BAR_CURSOR = 39018;  // 游標
constexpr UINT IDS_BAR_OPEN = 41051;    // 開
constexpr UINT IDS_BAR_HIGH = 41052;    // 高
constexpr UINT IDS_BAR_LOW = 41053;     // 低
constexpr UINT IDS_BAR_CLOSE = 41054;   // 收
constexpr UINT IDS_BAR_VOLUME = 41058;  // 量
