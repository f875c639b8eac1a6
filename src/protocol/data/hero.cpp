/*
 * Reads a hero's extra attributes from a table of integer arrays, which must not be null.
 */
#include "protocol/data/hero.h"

namespace Tabrine::Core::Data {

ExAttrData::ExAttrData(const Ref<HashMap<std::string, Ref<Array<int32_t>>>>& table) {
  QuarnCore::RequireArgument(table, "table");
  // HP, like TeamMP below, is optional; when present, its array needs a first element.
  if (const auto* hp = table->Find("HP")) HP = (**hp)[0];
  buffList = table->At("buffList");
  captainbuffList = table->At("captainbuffList");
  if (const auto* mp = table->Find("TeamMP")) TeamMP = (**mp)[0];
  rogueBuffList = table->Get("rogueBuffList");
}

}  // namespace Tabrine::Core::Data
