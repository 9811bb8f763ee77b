#pragma once

// The brokers who quote emerging stocks, and those in Hong Kong's order books. All are invented.

struct QuotingBroker {
    int code;
    const char* name;
};

constexpr QuotingBroker QUOTING_BROKERS[] = {
    {1110, "青松證券"}, {1260, "海岳證券"}, {2180, "晨光證券"}, {5380, "白鷺證券"}, {5920, "長川證券"},
    {6160, "雲嶺證券"}, {7030, "朝露證券"}, {8450, "星野證券"}, {9130, "楓橋證券"}, {9680, "碧潭證券"},
};

// A Hong Kong broker has this many numbers, beginning with its code.
constexpr int NUMBERS_OF_HONG_KONG_BROKER = 10;
constexpr QuotingBroker HONG_KONG_BROKERS[] = {
    {120, "獅山證券"},  {740, "維港國際"},  {1190, "太平山證券"}, {2310, "青衣金融"},
    {3440, "赤柱證券"}, {4080, "大嶼環球"}, {5330, "南丫證券"},   {6720, "西貢資本"},
    {7380, "長洲證券"}, {8570, "淺灣國際"}, {9050, "沙田證券"},
};
