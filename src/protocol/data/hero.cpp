#include "protocol/data/hero.h"

#include "protocol/required.h"

namespace Tabrine::Core::Data {

ExAttrData::ExAttrData(const Ref<HashMap<std::string, Ref<Array<int32_t>>>>& table) {
  if (!table) throw QuarnCore::ArgumentNullError("Value cannot be null. Parameter name: table");
  if (const auto* hp = table->Find("HP")) HP = Required(*hp)[0];
  buffList = table->At("buffList");
  captainbuffList = table->At("captainbuffList");
  if (const auto* mp = table->Find("TeamMP")) TeamMP = Required(*mp)[0];
  rogueBuffList = table->Get("rogueBuffList");
}

}  // namespace Tabrine::Core::Data
