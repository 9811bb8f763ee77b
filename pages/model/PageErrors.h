// Texts that say why a page, link or layout cannot be read or written, or what was wrong with a page that was opened.
#pragma once

#include "platform/core/Types.h"

constexpr UINT IDS_BAD_URL = 35051;              // 連結格式不正確
constexpr UINT IDS_BAD_XML = 35052;              // 檔案結構不正確
constexpr UINT IDS_BAD_LINK = 35053;             // 連結文件格式不正確
constexpr UINT IDS_BAD_PAGE = 35054;             // 頁面文件格式不正確
constexpr UINT IDS_BAD_LAYOUT = 35055;           // 式樣文件格式不正確
constexpr UINT IDS_BAD_DOCUMENT = 35056;         // 文件格式不正確
constexpr UINT IDS_NO_SUCH_MODULE = 35057;       // 此帳號不允許讀取此模組
constexpr UINT IDS_NO_SUCH_SYSTEM_FILE = 35059;  // 系統檔名不正確
constexpr UINT IDS_PAGE_NOT_WRITTEN = 35061;     // 寫入頁面資料失敗
constexpr UINT IDS_PAGE_TOO_NEW = 21700;         // 頁面是以較新的版本儲存的，請先更新程式
constexpr UINT IDS_PAGE_TOO_LARGE = 21701;       // 頁面檔案太大
constexpr UINT IDS_PAGE_CHECKSUM = 21702;        // 頁面的檢查碼不符，檔案已損毀或被修改過
constexpr UINT IDS_PAGE_PATH = 21703;            // 頁面名稱不可指向其他資料夾
constexpr UINT IDS_PAGE_UNREADABLE = 21704;      // 找不到檔案，或無法讀取
constexpr UINT IDS_PAGE_READ_IN_PART = 21705;    // 頁面有部分內容已損毀，只開啟了完好的部分。...
constexpr UINT IDS_PAGE_UNKNOWN_PARTS = 21706;  // 頁面含有此版本無法顯示的內容，儲存時會原樣保留。
constexpr UINT IDS_FACTORY_PAGE_SHOWN = 21707;  // 您對此系統頁面的設定無法讀取，已改用出廠值開啟。
