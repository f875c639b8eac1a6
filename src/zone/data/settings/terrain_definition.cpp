/*
 * Defines what the colours painted on terrain mean and streams the list of these brushes. A new
 * map starts with three brushes, and reading replaces them with the streamed ones. A lookup goes
 * by colour value, and the brush found tells through the Block bit of its flags whether the colour
 * blocks.
 */
#include "zone/data/settings/terrain_definition.h"

#include "io/registry/type_codec.h"
#include "zone/data/records/describe.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(MapBlockBrushFlag) {
  d.Enum("QuarnCore.GameData.Zone.MapBlockBrushFlag", DescAttribute("地图颜色标记"));
  QUARN_VALUE(NA, DescAttribute("NA"));
  QUARN_VALUE(Walkable, DescAttribute("行走面"));
  QUARN_VALUE(Block, DescAttribute("阻挡"));
  QUARN_VALUE(Safe, DescAttribute("安全区"));
}

QUARN_DESCRIBE_RECORD(TerrainDefinitionMap::MapBlockBrush) {
  using Self = TerrainDefinitionMap::MapBlockBrush;
  d.Class("QuarnCore.GameData.Zone.TerrainDefinitionMap+MapBlockBrush", Base<IO::IExternalizable>,
          DescAttribute("地块定义"));
  QUARN_FIELD(Value, DescAttribute("颜色值ARGB"), ColorValueAttribute());
  QUARN_FIELD(Flag, DescAttribute("地图颜色标记"), IO::WireAs::Enum32());
  QUARN_FIELD(Name, DescAttribute("名字"));
  QUARN_FIELD(Desc, DescAttribute("注释"));
  QUARN_FIELD(Tag);
  // This property has no storage of its own: it reads and sets the Block bit of Flag, so the two
  // cannot disagree.
  d.Property("IsBlock", &Self::IsBlock, &Self::SetIsBlock, DescAttribute("是否阻挡"));
}

QUARN_DEFINE_CLONE(TerrainDefinitionMap)
QUARN_DESCRIBE(TerrainDefinitionMap) {
  d.Class("QuarnCore.GameData.Zone.TerrainDefinitionMap", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0x410B),
          DescAttribute("地块定义信息"));
  // The list is left out of the described fields because WriteExternal writes it by hand, as a
  // count and then the brushes.
  QUARN_FIELD(Brushes, DescAttribute("地块定义列表"), NotNullAttribute(), IO::WireAs::Nothing());
}

// The count has four bytes under either codec.
void TerrainDefinitionMap::WriteExternal(IO::IOutputStream& output) const {
  // The reader makes one brush per count, so the entries must be present when writing, although
  // GetMapBlockBrush passes over empty ones.
  output.PutS32(Brushes->Count());
  for (const auto& brush : *Brushes) brush->WriteExternal(output);
}

void TerrainDefinitionMap::ReadExternal(IO::IInputStream& input) {
  // A fresh list drops the three brushes that the constructor added; otherwise the streamed ones
  // would come on top of them. A count of zero or less leaves it empty.
  Brushes = New<ArrayList<Ref<MapBlockBrush>>>();
  for (int32_t left = input.GetS32(); left > 0; --left) {
    auto brush = New<MapBlockBrush>();
    brush->ReadExternal(input);
    Brushes->Add(std::move(brush));
  }
}

TerrainDefinitionMap::TerrainDefinitionMap() : Brushes(New<ArrayList<Ref<MapBlockBrush>>>()) {
  const auto add = [this](int32_t value, MapBlockBrushFlag flag) {
    auto brush = New<MapBlockBrush>();
    brush->Value = value;
    brush->Flag = flag;
    brush->Name = MemberName(flag);
    Brushes->Add(std::move(brush));
  };
  // A new ZoneInfo grid is filled with 0, so its untouched cells match this brush.
  add(0, MapBlockBrushFlag::NA);
  // A brush made on its own is also green, but Walkable; in this default map green blocks.
  add(ColorValueAttribute::COLOR_GREEN, MapBlockBrushFlag::Block);
  add(ColorValueAttribute::COLOR_DARK_GRAY, MapBlockBrushFlag::Safe);
}

// The first match wins, so a later brush of the same colour is not found.
Ref<TerrainDefinitionMap::MapBlockBrush> TerrainDefinitionMap::GetMapBlockBrush(int32_t value) const {
  for (const auto& brush : *Brushes) {
    if (brush && brush->Value == value) return brush;
  }
  return nullptr;
}

static constexpr auto kBlockBit = static_cast<int32_t>(MapBlockBrushFlag::Block);

bool TerrainDefinitionMap::MapBlockBrush::IsBlock() const {
  return (static_cast<int32_t>(Flag) & kBlockBit) != 0;
}

void TerrainDefinitionMap::MapBlockBrush::SetIsBlock(bool value) {
  // Clears the bit and then sets it if asked: Walkable with Block is 3 and becomes 1 for false,
  // while Safe is 4 and becomes 6 for true.
  Flag = static_cast<MapBlockBrushFlag>((static_cast<int32_t>(Flag) & ~kBlockBit) | (value ? kBlockBit : 0));
}

std::string TerrainDefinitionMap::MapBlockBrush::ToString() const {
  // The placeholders are numbered out of order: the flag is printed first, then the name, and the
  // colour last.
  return FormatText("[{1}] {2} : {0}", IO::TypeCodec::IdText(Value, 8), MemberName(Flag), Name);
}

}  // namespace QuarnCore::GameData::Zone
