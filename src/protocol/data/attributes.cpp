/*
 * Gives AttrData a map of its own, copied from the source or empty when that is null, and appends
 * costs to CostInfo.
 */
#include "protocol/data/attributes.h"

namespace Tabrine::Core::Data {

AttrData::AttrData(const Ref<HashMap<std::string, double>>& source)
    : attMap(source ? New<HashMap<std::string, double>>(*source) : New<HashMap<std::string, double>>()) {}

void CostInfo::AddCostInfo(const CostInfo& info) {
  // Id and Num are parallel lists, so both must grow by the same amount.
  Id->AddRange(info.Id);
  Num->AddRange(info.Num);
}

void CostInfo::AddCostInfoItem(int32_t itemID, int32_t count) {
  Id->Add(itemID);
  Num->Add(count);
}

}  // namespace Tabrine::Core::Data
