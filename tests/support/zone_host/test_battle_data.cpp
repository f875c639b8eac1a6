/*
 * Fills the tables that the battle runs on: buffs, an aura, spells, skills, items, units and the
 * scene. Records refer to each other by id, so a buff can launch a spell that is made later, but
 * the ids on both sides must agree. Units hold skills, skills launch spells and buffs or strike
 * directly, and blows can pass on buffs. NumberRecords needs the finished tables, so it runs after
 * the others.
 */
#include "reflection/access/property_util.h"
#include "support/zone_host/test_battle.h"

namespace QuarnCore::Game3D::Host {

namespace {

// The last value has to equal kBuffs, since MakeBuffs and RandomAction count from 1 to kBuffs.
enum BuffId { kBurn = 1, kDaze, kShield, kVeil, kHush, kFury, kBeastForm, kAmulet, kBomb };
enum ItemId { kHerb = 1, kCoins, kCharm, kScroll };
enum SkillId { kSlash = 1, kCry, kBolt, kArrow, kCharge, kLeap, kBlink, kCombo, kCall, kRush, kBanner };
constexpr int32_t kByMotion = 100;  // plus its motion: a spell, and the skill that launches it
// Cast to MotionType in MakeSpells; 5 is left out. Motion 4 makes spell 104 and skill 104.
constexpr int32_t kMotions[] = {1, 2, 3, 4, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};

// Buff 0 means a plain blow. Otherwise the attack gets a LaunchBuff with this percentage.
Ref<Zone::AttackProp> Blow(int32_t damage, int32_t buff = 0, float percent = 100) {
  auto attack = TestZone::Attack(damage);
  if (buff != 0) (attack->Buff = New<Zone::LaunchBuff>(buff))->LaunchPercent = percent;
  return attack;
}

// Changes the attack it is given and hands the same one back, so pass a fresh one.
Ref<Zone::AttackProp> Staggering(Ref<Zone::AttackProp> attack) {
  attack->MaskDamage = true;
  attack->Weight = 2;
  return attack;
}

template <class Frame>
Ref<Frame> FrameOf(Ref<Zone::AttackProp> attack) {
  auto frame = New<Frame>();
  frame->Attack = std::move(attack);
  return frame;
}

}  // namespace

void TestBattle::MakeBuffs() {
  // The common life of 700 ms has to be set first, as burn and fury overwrite it below.
  for (int32_t id = 1; id <= kBuffs; ++id) Buff(id).LifeTimeMS = 700;
  Buff(kBurn).LifeTimeMS = 2000;
  Buff(kBurn).HitIntervalMS = 500;
  Buff(kBurn).HitKeyFrame = FrameOf<BuffTemplate::KeyFrame>(Blow(1));
  Buff(kDaze).MakeStun = true;
  Buff(kShield).IsInvincible = Buff(kShield).IsCancelBySelf = true;
  Buff(kVeil).IsInvisible = true;
  Buff(kHush).IsSilent = true;
  Buff(kShield).ExclusiveCatgory = Buff(kVeil).ExclusiveCatgory = 1;
  Buff(kFury).IsOverlay = true;
  Buff(kFury).MaxOverlay = 3;
  Buff(kFury).LifeTimeMS = 8000;
  Buff(kBeastForm).UnitChangeSkills = Buff(kBeastForm).MakeAvatar = true;
  Buff(kBeastForm).UnitBaseSkillID = New<Zone::LaunchSkill>(kRush);
  Buff(kAmulet).IsEquip = true;
  // Spell 104 carries no buff, because MakeSpells looks up buffs[4 % 5] = 0, so a bomb that ends
  // doesn't plant the next one.
  Buff(kBomb).IsDuplicating = Buff(kBomb).IsRemoveOnSenderRemoved = true;
  (Buff(kBomb).EndKeyFrame = New<BuffTemplate::KeyFrame>())->Spell = Launch(kByMotion + 4);

  Aura(1).Range = 5;
  Aura(1).LifeTimeMS = 3000;
  Aura(1).BindingBuffs->Add(New<Zone::LaunchBuff>(kFury));
}

void TestBattle::MakeSpells() {
  using Shape = SpellTemplate::Shape;
  using Frame = SpellTemplate::KeyFrame;
  for (const int32_t id : {kBolt, kArrow}) {
    SpellTemplate& missile = Spell(id);
    missile.MType = id == kBolt ? SpellTemplate::MotionType::Straight : SpellTemplate::MotionType::Missile;
    missile.BodySize = 0.3f;
    // 4 a second for 2500 ms makes a flight of 10, beyond the attack range of 7 that MakeSkills
    // sets.
    missile.MSpeedSEC = 4;
    missile.LifeTimeMS = 2500;
    missile.HitOnExplosion = true;
    missile.HitOnExplosionKeyFrame = FrameOf<Frame>(Blow(6, kBurn, 50));
  }

  const Shape shapes[] = {
      Shape::Round,  Shape::Fan,         Shape::Strip,     Shape::StripRay,     Shape::StripRayTouchEnd,
      Shape::Circle, Shape::LineToStart, Shape::RectStrip, Shape::RectStripRay, Shape::WideStrip};
  const int32_t buffs[] = {kBurn, kDaze, kHush, kBomb, 0};
  for (const int32_t motion : kMotions) {
    SpellTemplate& spell = Spell(kByMotion + motion);
    spell.MType = static_cast<SpellTemplate::MotionType>(motion);
    // Motions 4 and 14 have shapes of their own. The others take the last digit as the index: 13
    // gives StripRay, 15 gives Circle.
    spell.BodyShape = motion == 14 ? Shape::LineToTarget : motion == 4 ? Shape::Round : shapes[motion % 10];
    spell.BodySize = 2;
    spell.FanAngle = 1;
    spell.Distance = 5;
    spell.ParabolaHeight = 3;
    spell.SeekingCooldownMS = 100;
    spell.MaxAffectUnit = 3;
    spell.HitIntervalMS = 400;
    // The remainder by 5 spreads the buffs over the motions: 8 gives index 3, the bomb, and 9
    // gives index 4, no buff.
    spell.HitIntervalKeyFrame = FrameOf<Frame>(Blow(3, buffs[motion % 5], 30));
    spell.HitOnExplosion = motion == 3 || motion == 8 || motion == 10;
    spell.HitOnExplosionKeyFrame = FrameOf<Frame>(Staggering(Blow(8)));
    spell.HitOnExplosionKeyFrame->Effect = New<Zone::LaunchEffect>();
    // The skill is made here, next to the spell whose id it shares, so MakeSkills does not deal
    // with it.
    AddAction(kByMotion + motion).Spell = Launch(kByMotion + motion);
    Skill(kByMotion + motion).AttackRange = 7;
    Skill(kByMotion + motion).CoolDownMS = 9000;
  }

  // This spell gets no attack here: its one key frame summons a unit. The skill of the same id
  // launches it.
  Spell(kCall).MType = SpellTemplate::MotionType::Immovability;
  Spell(kCall).KeyFrames->Add(New<Frame>());
  (*Spell(kCall).KeyFrames)[0]->Summon = New<Zone::SummonUnit>(kSummon);
}

void TestBattle::MakeSkills() {
  // Flags such as IsMoveToTarget sit on the action, while AddAction hands back the part that holds
  // the attack and the spell. The index is Count() - 1, so the skill needs an action before this
  // is called.
  const auto lastAction = [&](int32_t id) -> auto& {
    return *(*Skill(id).ActionQueue)[Skill(id).ActionQueue->Count() - 1];
  };
  const auto reach = [&](int32_t id, float range, int32_t coolDownMS) {
    Skill(id).AttackRange = range;
    Skill(id).CoolDownMS = coolDownMS;
  };

  AddAction(kSlash, 500, 200).Attack = Staggering(Blow(9));
  reach(kSlash, 1.5f, 800);
  AddAction(kCry).SelfBuff = New<Zone::LaunchBuff>(kFury);
  reach(kCry, 3, 5000);
  AddAction(kBanner).SelfAura = New<Zone::LaunchAura>(1);
  reach(kBanner, 3, 15000);
  for (const int32_t id : {kBolt, kArrow}) {
    AddAction(id, 400, 200).Spell = Launch(id);
    reach(id, 7, 1200);
    Skill(id).AttackKeepRange = 3;
  }

  const auto toss = Staggering(Blow(10));
  toss->MaskHitFly = true;
  (toss->HitMove = New<Zone::StartMove>())->ZSpeedSEC = 6;
  toss->HitMoveBodyAttack = Blow(2);
  toss->FlyFallenDownAttack = Blow(2);
  AddAction(kCharge, 1000);
  // Has to come before the second AddAction, or the flag would land on the blow instead of the
  // run.
  lastAction(kCharge).IsMoveToTarget = true;
  AddAction(kCharge).Attack = toss;

  AddAction(kLeap, 500, 450).Attack = Staggering(Blow(7, kDaze));
  lastAction(kLeap).IsJumpToTarget = true;
  Skill(kLeap).AttackAngle = 2;

  auto& blink = AddAction(kBlink);
  (blink.Blink = New<Zone::BlinkMove>())->MType = Zone::BlinkMove::BlinkMoveType::MoveToTargetUnitBack;
  blink.SelfBuff = New<Zone::LaunchBuff>(kVeil);
  Skill(kBlink).ChantTimeMS = 200;

  AddAction(kCombo).Attack = Blow(4);
  lastAction(kCombo).OverrideAttackShape = New<Zone::UnitActionData::AttackShape>();
  AddAction(kCombo).SelfBuff = New<Zone::LaunchBuff>(kBeastForm);
  Skill(kCombo).IsSingleAction = true;

  AddAction(kCall).Spell = Launch(kCall);

  auto& rush = AddAction(kRush, 600, 0);
  rush.Move = New<Zone::StartMove>();
  rush.SelfBuff = New<Zone::LaunchBuff>(kShield);
  lastAction(kRush).BodyHit = Staggering(Blow(5));
  lastAction(kRush).IsControlMoveable = lastAction(kRush).IsControlFaceable = true;

  for (const int32_t id : {kCharge, kLeap, kBlink, kCall, kRush}) reach(id, 5, 6000);
  reach(kCombo, 2, 400);
}

void TestBattle::MakeItems() {
  for (int32_t id = 1; id <= kItems; ++id) {
    Item(id).PlayerOnly = false;
    Item(id).DropForAll = true;
  }
  Item(kHerb).UseBuffs->Add(New<Zone::LaunchBuff>(kShield));
  Item(kCoins).DropMoneyMin = 1;
  Item(kCoins).DropMoneyMax = 50;
  // These two are meant to be carried: the charm gives the amulet buff when equipped, the scroll a
  // summon and spell 111 when used.
  Item(kCharm).GotOnUse = Item(kScroll).GotOnUse = false;
  Item(kCharm).Pickable = true;
  Item(kCharm).PickTimeMS = 200;
  Item(kCharm).EquipBuffs->Add(New<Zone::LaunchBuff>(kAmulet));
  Item(kScroll).UseInProgressTimeMS = 100;
  Item(kScroll).UseCoolDownTimeMS = 1000;
  Item(kScroll).UseSummon = New<Zone::SummonUnit>(kSummon);
  Item(kScroll).UseSpell = Launch(kByMotion + 11);
}

void TestBattle::MakeUnits() {
  const auto make = [&](int32_t id, UnitType type, std::vector<int32_t> skills) -> UnitInfo& {
    UnitInfo& unit = Unit(id, type);
    unit.GuardRange = 9;
    unit.DamageTimeMS = 200;
    unit.SpawnTimeMS = 200;
    unit.DeadTimeMS = 500;
    // Units come back after 1500 ms, which keeps the battle going.
    unit.RebirthTimeMS = 1500;
    for (const int32_t skill : skills) unit.Skills->Add(New<Zone::LaunchSkill>(skill));
    // The first skill is also the base skill, so the order of each list counts: the mage's is
    // kCall, the hero's kCombo. The trap has no skills and gets none.
    if (!skills.empty()) unit.BaseSkillID = New<Zone::LaunchSkill>(skills[0]);
    return unit;
  };
  std::vector<int32_t> magic{kCall};
  for (const int32_t motion : kMotions) magic.push_back(kByMotion + motion);
  const std::vector<int32_t> feats{kCombo, kCharge, kLeap, kBlink, kRush};

  using enum UnitInfo::UnitType;
  make(kSoldier, TYPE_MONSTER, {kSlash, kCry, kBanner}).HealthPoint = 200;
  make(kArcher, TYPE_NPC, {kBolt, kArrow});
  make(kMage, TYPE_MONSTER, magic).HealthPoint = 400;
  make(kChampion, TYPE_MONSTER, feats).HealthPoint = 400;
  make(kPet, TYPE_PET, {kSlash});
  make(kTower, TYPE_BUILDING, {kArrow}).IsMoveable = false;
  make(kPuppet, TYPE_MANUAL, {kBolt, kRush});
  make(kTrap, TYPE_TRIGGER, {});
  make(kDeer, TYPE_NEUTRALITY, {kSlash}).DeadLaunchSpell = Launch(kByMotion + 1);

  UnitInfo& summon = make(kSummon, TYPE_SUMMON, {kSlash});
  // The call, the scroll and the camp keep making these, so they get a life of 3000 ms, and a
  // rebirth time of 0 in place of the common 1500.
  summon.RebirthTimeMS = 0;
  summon.LifeTimeMS = 3000;
  summon.DropMoney = 5;
  summon.DropItemsSet->Add(New<Zone::DropItemList>());
  for (int32_t id = 1; id <= kItems; ++id) (*summon.DropItemsSet)[0]->DropItems->Add(New<Zone::DropItem>(id, 25.0f));

  // Done only now, as the mage has taken its list without the feats. The hero gets 5 + 15 = 20
  // skills, feats first.
  magic.insert(magic.begin(), feats.begin(), feats.end());
  UnitInfo& hero = make(kHero, TYPE_PLAYER, magic);
  hero.HealthPoint = 600;
  hero.HealthRecoveryPoint = 5;
  // RandomAction draws slots 0 to 3, so its remainder has to follow this size.
  hero.InventorySize = 4;
  for (const int32_t id : {kCharm, kScroll, kHerb}) {
    const auto carried = New<Zone::InventoryItem>();
    carried->ItemTemplateID = id;
    carried->Count = 5;
    hero.InventoryList->Add(carried);
  }
}

void TestBattle::MakeScene() {
  // The links run from north to east to south and back to north, with a short cut from north to
  // south, so each point has a next one. The places fit into the least side of 32.
  Point("north", {16, 27, 1}, {"east", "south"});
  Point("east", {27, 16, 1}, {"south"});
  Point("south", {16, 4, 1}, {"north"});
  Decoration("rock", {18, 18, 0}, 1.5f).Blockable = true;
  Area("west", {8, 16, 0}, 16, 32).Height = 5;

  const auto patrols = New<Editor::SpawnUnitAbilityData>();
  patrols->UnitTemplatesID->Add(kSummon);
  patrols->OnceCount = patrols->AliveLimit = 2;
  patrols->Force = 2;
  patrols->StartPointName = "north";
  patrols->StartPathHoldMaxTimeMS = 300;
  Region("camp", {5, 26, 1}, 3).Abilities->Add(patrols);

  const auto loot = New<Editor::SpawnItemAbilityData>();
  for (int32_t id = 1; id <= kItems; ++id) {
    // Ids count from 1 and the list from 0, so the entry just added is at id - 1.
    loot->ItemTemplates->Add(New<Editor::SpawnItemAbilityData::SpawnItem>());
    (*loot->ItemTemplates)[id - 1]->ItemTemplateID = id;
  }
  Region("hoard", {16, 15, 1}, 6).Abilities->Add(loot);

  const auto portal = New<Editor::UnitTransportAbilityData>();
  // The name of the region made above; the two have to change together.
  portal->NextPosition = "camp";
  portal->AcceptUnitTypeForAll = portal->AcceptForceForAll = true;
  Region("portal", {26, 6, 0.5f}, 2).Abilities->Add(portal);
}

// Events name records by their serial numbers, which would otherwise depend on what the process has made before.
void TestBattle::NumberRecords() {
  const auto all = New<ArrayList<Ref<Zone::ITemplateData>>>(DataRoot->Templates()->AllTemplates(false));
  ArrayList<Ref<Zone::ISNData>> records;
  // Gathers the records in and below the templates. They are numbered from 1 in the order in which
  // they are found, so another order of making them changes the numbers.
  Reflection::PropertyUtil::CollectFieldTypeValues(all, records);
  uint32_t number = 0;
  for (const auto& record : records) record->SetSerialNumber(++number);
  // Follows the numbering, so that the records are registered with their new numbers.
  DataRoot->Templates()->RegistSnData(all);
}

}  // namespace QuarnCore::Game3D::Host
