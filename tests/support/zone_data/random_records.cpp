/*
 * Fills zone records with random values, and lists records as text so that two of them can be
 * compared line by line. Value treats some types specially and leaves the rest to Whole, which
 * lets the base class build the record and then adds a few members by hand. What a record gets
 * depends on the seed and on the calls made before it.
 */
#include "support/zone_data/random_records.h"

#include <map>

#include "reflection/access/reflection_util.h"
#include "trigger/nodes/core_values.h"
#include "trigger/nodes/default_nodes.h"
#include "zone/data/records/attack_prop.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/zone_data_types.h"

namespace QuarnCore::GameData {

namespace Nodes = QuarnCore::EventTrigger;

RandomRecords::RandomRecords(uint64_t seed) : RandomValues(source_, 1, 3, 100), source_(seed) {
  Reflection::ReflectionUtil::RegistAssembly(ZoneDataTypes());
}

// Events get the simplest nodes, and lists stay empty that nothing fits into.
static bool StaysEmpty(const Type& element) {
  if (&element == &TypeOf<Nodes::AbstractTrigger>() || &element == &TypeOf<Nodes::EventLocalVar>()) return true;
  // An abstract element type without a concrete subtype gives nothing to put into the list.
  return element.IsClass() && element.IsAbstract() &&
         Reflection::ReflectionUtil::GetNoneVirtualSubTypes(element, false).Count() == 0;
}

Any RandomRecords::Value(const Type& type) {
  // Quarters such as -3999 / 4 = -999.75 are exact in binary and short in decimal, so nothing is
  // lost on the way through text.
  if (&type == &TypeOf<float>()) return static_cast<float>(random_.Next(-4000, 4000)) / 4;
  if (&type == &TypeOf<Any>()) return New<Nodes::IntegerValue::VALUE>(random_.Next(100));
  if (&type == &TypeOf<Nodes::AbstractAction>()) return New<Nodes::DoNoting>();
  if (&type == &TypeOf<Nodes::AbstractCondition>()) return New<Nodes::AlwaysTrue>();
  if (&type == &TypeOf<IZoneEnvironmentVar>()) return Whole(TypeOf<Zone::ZoneEditor::ZoneVar>());
  if (&type == &TypeOf<Zone::ZoneEditor::TerrainData>()) return Terrain();
  if (&type == &TypeOf<Geometry::BoundingBox>()) return Geometry::BoundingBox({-1, -2, -3}, {4, 5, 6});
  // Two in three come out as none, which keeps the nesting from going on without end. Whole and
  // Make pass this line by, so an attack asked for directly is there.
  if (&type == &TypeOf<Zone::AttackProp>() && random_.Next(3) > 0) return nullptr;  // attacks hold attacks
  if (type.List() && StaysEmpty(type.List()->element())) return type.Create();
  return Whole(type);
}

Any RandomRecords::Whole(const Type& type) {
  // The base method is named in full: a plain Value would run the override above, which comes back
  // here for most records, without end.
  const Any value = RandomValues::Value(type);
  if (value) AddProperties(value);
  return value;
}

void RandomRecords::AddProperties(const Any& record) {
  if (Ref<Zone::ITemplateData> whole; record.TryGet(whole)) whole->EditorPath = Value(TypeOf<Text>()).As<Text>();
  if (Ref<FuncData::IFuncData> carrier; record.TryGet(carrier) && random_.Next(3) == 0)
    carrier->SetFuncID(Make<FuncData::FuncTable>());
}

Any RandomRecords::Terrain() {
  auto grid = New<Zone::ZoneInfo>(random_.Next(1, 4), random_.Next(1, 4), 2, 3);
  for (int32_t& cell : *grid->mTerrainMatrix) cell = random_.Next(-1000, 1000);
  grid->mTotalTop = random_.Next(100);
  auto terrain = New<Zone::ZoneEditor::TerrainData>();
  terrain->ResourceOffsetY = random_.Next(100);
  terrain->SetTerrain(grid, true);
  return terrain;
}

// Goes depth first and follows each reference it meets, so the value must be a tree. A leaf gives
// one line, such as ".Items.0 = 5"; anything else gives a line with its type and then its parts,
// each under a longer path.
static void ListFields(const std::string& path, const Any& value, bool xmlOnly, std::string& lines) {
  const Type* type = value.GetType();
  if (!type || type->IsString() || type->IsPrimitive() || type->IsEnum()) {
    lines += path + " = " + (type ? value.ToString() : "none") + "\n";
    return;
  }
  lines += path + " : " + type->FullName() + "\n";
  if (Ref<SerialData> numbered; value.TryGet(numbered))
    ListFields(path + ".SerialNumber", numbered->SerialNumber(), xmlOnly, lines);
  if (const ListOps* list = type->List()) {
    for (int32_t i = 0; i < list->count(value.Address()); ++i)
      ListFields(path + "." + std::to_string(i), list->get(value.Address(), i), xmlOnly, lines);
  } else if (const MapOps* map = type->Map()) {
    // Keys sort as text, so 10 comes before 2.
    std::map<std::string, Any> sorted;  // XML orders the entries by key
    map->ForEach(value.Address(), [&](const Any& key, const Any& item) { sorted[key.ToString()] = item; });
    for (const auto& [key, item] : sorted) ListFields(path + "." + key, item, xmlOnly, lines);
  }
  // Each class knows just its own fields, so the walk climbs through the base classes, the most
  // derived one first.
  for (; type; type = type->BaseType()) {
    for (const auto fields : {type->OwnFields(), type->OwnPrivateFields()}) {
      for (const FieldInfo& field : fields) {
        if (field.IsStatic || (!xmlOnly && field.Get<Mark::NotWrittenType>())) continue;
        ListFields(path + "." + std::string(field.Name), field.GetValue(value.Address()), xmlOnly, lines);
      }
    }
  }
}

std::string AllFieldsOf(const Any& value, bool xmlOnly) {
  std::string lines;
  ListFields("", value, xmlOnly, lines);
  return lines;
}

}  // namespace QuarnCore::GameData
