#pragma once

#include <string>

#include "core/collections/array.h"
#include "core/collections/hash_map.h"

namespace QuarnCore::Client::Battles {

// Values by the attribute's key, such as "ATK".
using AttMap = HashMap<std::string, double>;

// One bonus. "PER" in its name makes it a share of the base value.
struct AttData {
  int32_t id = 0;
  std::string name;
  double value = 0;
  uint8_t isRatio = 0;  // 1: an artifact's value is in ten-thousandths of the base value
};

struct AttrData {
  AttMap attMap;
};

struct ExAttrData {
  using Ids = Ref<Array<int32_t>>;

  // A KeyNotFoundError without "buffList" or "captainbuffList".
  explicit ExAttrData(const HashMap<std::string, Ids>& map)
      : HP(FirstOf(map.Get("HP"))),
        buffList(map.At("buffList")),
        captainbuffList(map.At("captainbuffList")),
        rogueBuffList(map.Get("rogueBuffList")),
        TeamMP(FirstOf(map.Get("TeamMP"))) {}

  int32_t HP;
  Ids buffList;
  Ids captainbuffList;
  Ids rogueBuffList;
  int32_t TeamMP;

 private:
  static int32_t FirstOf(const Ids& values) { return values ? (*values)[0] : 0; }
};

struct HeroDataTmp {
  int32_t configId = 0;
  Text uuid;
  Text Model;
  Ref<Array<int32_t>> SkillId = New<Array<int32_t>>(0);
  AttrData Attrs;
  Ref<ExAttrData> ExAttrs;
};

}  // namespace QuarnCore::Client::Battles
