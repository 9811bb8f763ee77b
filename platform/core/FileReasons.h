#pragma once

#include "platform/core/Types.h"

#include <system_error>

// Text ids for reasons why a file could not be read or written, where the user can do something about them.
constexpr std::pair<std::errc, UINT> FILE_REASONS[] = {
    {std::errc::no_space_on_device, 46720},  // 磁碟空間不足
    {std::errc::permission_denied, 46721},   // 沒有存取權限
    {std::errc::operation_not_permitted, 46721},
    {std::errc::read_only_file_system, 46722},      // 磁碟只能讀取，無法寫入
    {std::errc::no_such_file_or_directory, 46723},  // 找不到檔案或資料夾
    {std::errc::file_too_large, 46724},             // 檔案太大
    {std::errc::io_error, 46725},                   // 磁碟讀寫錯誤
};
