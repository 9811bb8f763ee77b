/*
 * Turns a Refusal into the Chinese text that AnswerOf puts into an Answer beside the numeric code.
 */
#include "simulator/broker/Refusal.h"

namespace Broker {

// The result points to a string literal, so it stays valid for the whole run and the caller must
// not free it.
const char* RefusalText(Refusal refusal)
{
    // There is no default label, so a compiler that warns about unhandled enumerators can report a
    // Refusal that was added without a text.
    switch (refusal) {
    case Refusal::None: return "";
    case Refusal::NotLoggedIn: return "尚未登入或登入已失效";
    case Refusal::UnknownAccount: return "查無此帳號";
    case Refusal::UnknownProduct: return "查無此商品";
    case Refusal::Halted: return "此商品暫停交易";
    case Refusal::WrongTradeType: return "此帳號或商品不適用此交易類別";
    case Refusal::NoSide: return "買賣別錯誤";
    case Refusal::BadQuantity: return "委託數量錯誤";
    case Refusal::OffGrid: return "委託價格不符升降單位";
    case Refusal::OutsideLimits: return "委託價格超過漲跌停範圍";
    case Refusal::BadPriceType: return "此委託不接受此價格類別";
    case Refusal::BadCondition: return "此委託不接受此委託條件";
    case Refusal::BadCredit: return "此委託不接受此委託別";
    case Refusal::NotEnoughCash: return "可用餘額不足";
    case Refusal::NotEnoughMargin: return "保證金不足";
    case Refusal::NotEnoughHeld: return "庫存或未平倉部位不足";
    case Refusal::UnknownOrder: return "查無此委託";
    case Refusal::NothingLeft: return "此委託已無剩餘數量";
    case Refusal::QuantityMustFall: return "數量只能減少，且不得低於已成交數量";
    case Refusal::OutOfService: return "模擬券商的交易紀錄檔無法使用";
    case Refusal::TakenWithOtherTerms: return "此委託修改前的內容已被受理，請查詢委託回報";
    case Refusal::Expired: return "此商品已到期";
    case Refusal::BadTrigger: return "觸發條件或分批設定錯誤";
    case Refusal::NotOnOffer: return "此股票目前未開放申購";
    case Refusal::AlreadySubscribed: return "此帳號已申購過此股票";
    case Refusal::BadAmount: return "金額或幣別錯誤";
    case Refusal::TooLate: return "此申請已處理，無法取消";
    case Refusal::NotInHomeMoney: return "此帳號未約定台幣交割";
    }
    // Reached by a value without a case, such as a number cast to Refusal. It yields an empty
    // text, never a null pointer.
    return "";
}

}  // namespace Broker
