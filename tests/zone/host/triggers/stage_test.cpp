/*
 * Builds the common scene and gives tests a short way to run script nodes. Do wraps actions in an
 * event without triggers and fires it by hand; Say makes an action that writes a value into notes;
 * Eval joins the two and hands back the text. BindEvents keeps each group in groups_ until
 * TearDown disposes of it.
 */
#include "zone/host/triggers/stage_test.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

// The specific kinds are tried before the general ToString, which is left for numbers, Booleans
// and text. A position with NaN stands for no place at all.
std::string ShownValue(const Any& value) {
  if (value.IsNull()) return "none";
  if (Ref<IZoneObject> object; value.TryGet(object)) return object->Name().value_or("?");
  if (Ref<IEditFlag> flag; value.TryGet(flag)) return flag->EditName().value_or("?");
  if (Ref<Zone::ITemplateData> data; value.TryGet(data)) return FormatText("#{0}", data->TemplateID());
  if (Vector3 pos; value.TryGet(pos)) return pos.IsNaN() ? "nowhere" : FormatText("{0:F1},{1:F1}", pos.X, pos.Y);
  return value.ToString();
}

}  // namespace

StageTest::StageTest() {
  for (UnitInfo* unit :
       {&Unit(kPlayer, UnitType::TYPE_PLAYER), &Unit(kPuppet), &Unit(kMonster, UnitType::TYPE_MONSTER)}) {
    unit->InventorySize = 4;
    // Keeps the dead in the zone long enough for tests to find them by name and revive them.
    unit->DeadTimeMS = 60'000;
  }
  Unit(kPuppet).BaseSkillID = MeleeSkill(kSkill, 25);
  Buff(kBuff);
  Aura(kAura).Range = 2;
  Spell(kSpell);
  ItemTemplate& gem = Item(kGem);
  gem.Pickable = gem.DropForAll = gem.NoLifeTime = true;
  gem.PlayerOnly = gem.GotOnUse = false;
  gem.PickTimeMS = 100;
  gem.GotCoolDownTimeMS = 0;

  Region("Camp", kInCamp, 3);
  Area("Field", kInField, 6, 6);
  Point("Post", {20, 10, 0});
  Decoration("Wall", {50, 10, 0}, 1);
  SceneUnit("Ann", kPuppet, 1, kInCamp);
  SceneUnit("Bob", kPuppet, 2, kOutside);
  SceneItem("Gem", kGem, {11, 10, 0});
}

void StageTest::TearDown() {
  // The groups go first, while the zone they are bound to still exists. The exchange empties the
  // member before the first Dispose runs.
  for (const auto& group : std::exchange(groups_, {})) group->Dispose();
  ZoneTest::TearDown();
}

InstanceUnit& StageTest::Named(const char* name) {
  // The name must belong to a unit that is in the zone now, since the result is dereferenced at
  // once.
  return *As<InstanceUnit>(static_cast<IZone&>(zone()).GetUnitByName(name));
}

Ref<EventTriggerCollection> StageTest::BindEvents(const std::vector<Script>& scripts, InstanceUnit* unit) {
  if (unit) {
    groups_.push_back(New<UnitEventTriggerCollection>(*unit, 0));
  } else {
    groups_.push_back(New<ZoneEventTriggerCollection>(zone()));
  }
  const auto group = groups_.back();
  EventTriggerCollection::Events events;
  for (const Script& script : scripts) events.Add(Scripts::EventOf(script));
  group->Bind(events);
  return group;
}

void StageTest::Do(std::vector<Any> actions, InstanceUnit* about) {
  const auto args = New<EventArguments>();
  args->TriggingUnit = Hold<IZoneUnit>(about ? *about : Ann());
  BindEvents({{.actions = std::move(actions)}})->GetEditEvent("Unnamed")->TestAndDoAction(args);
}

Any StageTest::Say(const Any& value) {
  // The node is captured and evaluated when the action runs, so a value is noted as it stands at
  // that moment, and each time the action runs.
  return Call([this, node = AsNode(value).As<Ref<EventTrigger::AbstractValue>>()](
                  EventExecutor& api, const auto& args) { notes.push_back(ShownValue(node->GetEnvValue(api, args))); });
}

std::string StageTest::Eval(const Any& value, InstanceUnit* about) {
  Do({Say(value)}, about);
  const std::string shown = notes.back();
  // Removes only the note just made; earlier ones stay for Taken.
  notes.pop_back();
  return shown;
}

std::string StageTest::Taken() {
  std::string text;
  for (const std::string& note : std::exchange(notes, {})) text += (text.empty() ? "" : " ") + note;
  return text;
}

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
