/*
 * Keeps a role's attributes by status bit and tells observers of changes. `SetAttribute` stores a
 * value and, if asked, has `Notify` call the C++ observers and then the scripts' tables. Text keys
 * are turned into bits by one table, which is searched in both directions. The described facts are
 * plain fields apart from this: writing one tells nobody.
 */
#include "client/account/user_data.h"

#include <algorithm>

#include "client/events/event_manager.h"
#include "client/scripting/script_call.h"
#include "client/scripting/util.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

// The facts that scripts may set.
QUARN_DESCRIBE(UserData) {
  // `FuncOpen`, `TitleID`, `SendMedicinePoolTips` and `LastUpdate` are not described, so
  // reflection does not find them.
  d.Class("UserData", Base<Object>);
  QUARN_FIELD(ObjectId);
  QUARN_FIELD(RoleID);
  QUARN_FIELD(AccountID);
  QUARN_FIELD(DigitID);
  QUARN_FIELD(ServerID);
  QUARN_FIELD(RoleCreateTime);
  QUARN_FIELD(Name);
  QUARN_FIELD(MapName);
  QUARN_FIELD(ZoneUUID);
  QUARN_FIELD(ZoneGuildId);
  QUARN_FIELD(ServerName);
  QUARN_FIELD(GuildId);
  QUARN_FIELD(TitleNameExt);
  QUARN_FIELD(SpouseId);
  QUARN_FIELD(SpouseName);
  QUARN_FIELD(CurSceneGuildName);
  QUARN_FIELD(MasterId);
  QUARN_FIELD(Pro);
  QUARN_FIELD(Gender);
  QUARN_FIELD(MapTemplateId);
  QUARN_FIELD(ZoneTemplateId);
  QUARN_FIELD(RoleTemplateId);
  QUARN_FIELD(SceneType);
  QUARN_FIELD(ZoneLineIndex);
  QUARN_FIELD(PKValue);
  QUARN_FIELD(TargetLv);
  QUARN_FIELD(Serverinfo);
  QUARN_FIELD(ChangeMarryScene);
}

QUARN_DESCRIBE_ENUM(UserData::NotiFyStatus) {
  d.Enum("UserData+NotiFyStatus");
  // The enumerator has another name because `NULL` is a macro in C++.
  d.Value("NULL", UserData::NotiFyStatus::None);
  QUARN_VALUE(PRO);
  QUARN_VALUE(LEVEL);
  QUARN_VALUE(PROP);
  QUARN_VALUE(COPPER);
  QUARN_VALUE(DIAMOND);
  QUARN_VALUE(VIP);
  QUARN_VALUE(EXP);
  QUARN_VALUE(NEEDEXP);
  QUARN_VALUE(SKILLDATA);
  QUARN_VALUE(SILVER);
  QUARN_VALUE(GENDER);
  QUARN_VALUE(FIGHTPOWER);
  QUARN_VALUE(ADDEXP);
  QUARN_VALUE(PRACTICELV);
  QUARN_VALUE(VIPCUREXP);
  QUARN_VALUE(MEDICINEPOOLCURCOUNT);
  QUARN_VALUE(ACCUMULATIVECOUNT);
  QUARN_VALUE(OVERFLOWEXP);
  QUARN_VALUE(OVERFLOWADDEXP);
  QUARN_VALUE(ALL);
}

namespace {

using Status = UserData::NotiFyStatus;

// Keys are compared exactly, so "Level" does not find "level". `PROP`, `SKILLDATA` and
// `MEDICINEPOOLCURCOUNT` have no key and are reached by status only.
constexpr std::pair<std::string_view, Status> mKeyToAttrMap[] = {
    {"pro", Status::PRO},
    {"level", Status::LEVEL},
    {"vipLv", Status::VIP},
    {"vipCurExp", Status::VIPCUREXP},
    {UserData::EXP, Status::EXP},
    {"needExp", Status::NEEDEXP},
    {"gender", Status::GENDER},
    {"fightpower", Status::FIGHTPOWER},
    {"AddExp", Status::ADDEXP},
    {UserData::COPPER, Status::COPPER},
    {UserData::DIAMOND, Status::DIAMOND},
    {UserData::SILVER, Status::SILVER},
    {"practiceLv", Status::PRACTICELV},
    {"AccumulativeCount", Status::ACCUMULATIVECOUNT},
    {"OverflowExp", Status::OVERFLOWEXP},
    {"OverflowAddExp", Status::OVERFLOWADDEXP},
};

}  // namespace

void UserData::SetTitleExt(int32_t id, const Text& nameExt) {
  // The id changes even when the name is empty, so the old name can then stand beside a new id.
  TitleID = id;
  if (nameExt && !nameExt->empty()) TitleNameExt = nameExt;
}

void UserData::PushGetItemMsg2SysChat(int32_t TemplateID, int64_t Count) const {
  const auto item = New<EventManager::Params>(EventManager::Params{{"TemplateID", TemplateID}, {"Count", Count}});
  EventManager::Fire("Event.SysChat.GetItem", {item});
}

Status UserData::SetAttribute(Status status, Any value, bool notify) {
  // Stored before observers are told, so they read the new value. The whole number is the key:
  // `LEVEL | VIP` is 4 + 64 = 68 and makes an entry of its own, not one for each bit. An equal
  // value is told again, as nothing is compared.
  mAttributes.Put(static_cast<int64_t>(status), std::move(value));
  if (notify) Notify(status);
  return status;
}

Any UserData::GetAttribute(std::string_view key) const {
  const Status status = Key2Status(key);
  return status == Status::None ? Any() : GetAttribute(status);
}

int32_t UserData::TryGetIntAttribute(Status status, int32_t otherwise) const {
  const Any value = GetAttribute(status);
  // The fallback stands in only for an attribute that is absent; a stored 0 comes back as 0.
  return value ? Util::Int(value) : otherwise;
}

int64_t UserData::TryGetLongAttribute(Status status, int64_t otherwise) const {
  const Any value = GetAttribute(status);
  return value ? Util::Long(value) : otherwise;
}

Text UserData::StatusToKey(Status status) const {
  for (const auto& [key, listed] : mKeyToAttrMap) {
    // Equality, not a test of bits, so a combination of statuses has no key and gives null.
    if (listed == status) return std::string(key);
  }
  return std::nullopt;
}

Status UserData::Key2Status(std::string_view key) const {
  for (const auto& [listed, status] : mKeyToAttrMap) {
    if (listed == key) return status;
  }
  return Status::None;
}

bool UserData::ContainsKey(Status status, Status mask) const {
  // `LEVEL` (4) against `LEVEL | VIP` (68) gives 4, so true; against `PRO` (2) it gives 0, so
  // false. `None` shares a bit with nothing.
  return (static_cast<int32_t>(status) & static_cast<int32_t>(mask)) != 0;
}

void UserData::AttachObserver(const Observer& observer) {
  RequireArgument(observer, "observer");
  // An observer attached twice is kept once, and so told once for each change.
  if (std::ranges::find(mObservers, observer) == mObservers.end()) mObservers.push_back(observer);
}

void UserData::AttachLuaObserver(const std::string& key, const Ref<Lua::Table>& table) {
  RequireArgument(table, "table");
  mLuaObservers.Put(key, table);
}

void UserData::Notify(Status status) {
  const Ref<UserData> self = shared_from_this();  // an observer may have it dropped
  // Copies, because an observer may attach or detach others while the loops run. One that is
  // detached meanwhile is still told this time, and a new one first at the next change.
  const std::vector<Observer> observers = mObservers;
  const ArrayList<Ref<Lua::Table>> tables(mLuaObservers.Values());
  for (const Observer& observer : observers) observer->Notify(static_cast<int64_t>(status), *this);
  for (const Ref<Lua::Table>& table : tables) {
    const auto notify = table->Get("Notify").As<LuaFunction>();
    if (!notify) throw NullReferenceError("An observer has no function Notify");
    CallScript(notify, {status, self, table});
  }
}

void UserData::Clear(bool reLogin, bool) {
  // Any other call changes nothing. Even for a new login the facts, such as `RoleID`, stay until
  // they are overwritten.
  if (!reLogin) return;
  mAttributes.Clear();
  mObservers.clear();
  mLuaObservers.Clear();
}

}  // namespace QuarnCore::Client
