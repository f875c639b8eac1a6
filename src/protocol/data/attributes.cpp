#include "protocol/data/attributes.h"

#include "protocol/required.h"

namespace Tabrine::Core::Data {

AttrData::AttrData(const Ref<HashMap<std::string, double>>& source)
    : attMap(source ? New<HashMap<std::string, double>>(*source) : New<HashMap<std::string, double>>()) {}

void CostInfo::AddCostInfo(const CostInfo& info) {
  Required(Id).AddRange(info.Id);
  Required(Num).AddRange(info.Num);
}

void CostInfo::AddCostInfoItem(int32_t itemID, int32_t count) {
  Required(Id).Add(itemID);
  Required(Num).Add(count);
}

}  // namespace Tabrine::Core::Data
