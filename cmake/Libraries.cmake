# The system's libraries; their Debian packages stand in packages.txt.
find_package(Qt6 6.4 REQUIRED COMPONENTS Core Gui Widgets Network PrintSupport Svg Multimedia Pdf WebEngineQuick)
find_package(fmt REQUIRED)       # fmt::fmt
find_package(spdlog REQUIRED)    # spdlog::spdlog
find_package(pugixml REQUIRED)   # pugixml::pugixml
find_package(SQLite3 REQUIRED)   # SQLite::SQLite3
find_package(OpenSSL REQUIRED)   # OpenSSL::Crypto
find_package(ZLIB REQUIRED)      # ZLIB::ZLIB
find_package(CURL REQUIRED)      # CURL::libcurl
find_package(doctest REQUIRED)   # doctest::doctest
find_package(benchmark REQUIRED) # benchmark::benchmark

find_package(PkgConfig REQUIRED)
pkg_check_modules(jsoncpp REQUIRED IMPORTED_TARGET jsoncpp)     # PkgConfig::jsoncpp
pkg_check_modules(xcb REQUIRED IMPORTED_TARGET xcb)             # PkgConfig::xcb
pkg_check_modules(httplib REQUIRED IMPORTED_TARGET cpp-httplib) # PkgConfig::httplib
