#pragma once

#include <string>
#include <vector>

#include "client/account/server_data.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"

namespace QuarnCore::Lua {
class Table;
}

namespace QuarnCore::Client {

template <class T>
class IObserver {
 public:
  virtual ~IObserver() = default;
  virtual void Notify(int64_t status, T& data) = 0;
  virtual void BeforeDetach() {}
  virtual void BeforeAttach() {}
};

// The player's role: facts that scripts keep here, and attributes whose changes observers are told of.
class UserData final : public Object, public std::enable_shared_from_this<UserData> {
 public:
  // One bit for each attribute. Scripts know `None` as "NULL".
  enum class NotiFyStatus : int32_t {
    None = 0,
    PRO = 1 << 1,
    LEVEL = 1 << 2,
    PROP = 1 << 3,
    COPPER = 1 << 4,
    DIAMOND = 1 << 5,
    VIP = 1 << 6,
    EXP = 1 << 7,
    NEEDEXP = 1 << 8,
    SKILLDATA = 1 << 9,
    SILVER = 1 << 10,
    GENDER = 1 << 11,
    FIGHTPOWER = 1 << 12,
    ADDEXP = 1 << 13,
    PRACTICELV = 1 << 14,
    VIPCUREXP = 1 << 15,
    MEDICINEPOOLCURCOUNT = 1 << 16,
    ACCUMULATIVECOUNT = 1 << 17,
    OVERFLOWEXP = 1 << 18,
    OVERFLOWADDEXP = 1 << 19,
    ALL = 0x7FFFFFFF,
  };
  using Observer = Ref<IObserver<UserData>>;

  // Keys of attributes.
  static constexpr const char* COPPER = "Copper";
  static constexpr const char* SILVER = "Silver";
  static constexpr const char* DIAMOND = "Diamond";
  static constexpr const char* EXP = "Exp";

  // ---- Facts ----

  uint32_t ObjectId = 0;
  Text RoleID, AccountID, DigitID, ServerID, RoleCreateTime, Name, MapName, ZoneUUID, ZoneGuildId, ServerName, GuildId;
  Text TitleNameExt, SpouseId, SpouseName, CurSceneGuildName;
  int32_t MasterId = 0, Pro = 0, Gender = 0, MapTemplateId = 0, ZoneTemplateId = 0, RoleTemplateId = 0;
  int32_t SceneType = 0, ZoneLineIndex = 0, PKValue = 0, TargetLv = 0;
  Ref<ServerInfo> Serverinfo;
  Ref<HashMap<std::string, uint8_t>> FuncOpen = New<HashMap<std::string, uint8_t>>();
  int32_t TitleID = 0;
  bool ChangeMarryScene = false;
  bool SendMedicinePoolTips = false;
  Ref<ArrayList<int32_t>> LastUpdate = New<ArrayList<int32_t>>();

  bool IsFuncOpen(std::string_view key) const { return FuncOpen->Get(key) != 0; }
  void SetTitleID(int32_t id) { TitleID = id; }
  // An empty name keeps the one there is.
  void SetTitleExt(int32_t id, const Text& nameExt);
  void PushGetItemMsg2SysChat(int32_t TemplateID, int64_t Count) const;

  // ---- Attributes ----

  NotiFyStatus SetAttribute(NotiFyStatus status, Any value, bool notify);
  // None for one that was never set, and for an unknown key.
  Any GetAttribute(NotiFyStatus status) const { return mAttributes.Get(static_cast<int64_t>(status)); }
  Any GetAttribute(std::string_view key) const;
  int32_t TryGetIntAttribute(NotiFyStatus status, int32_t otherwise) const;
  int64_t TryGetLongAttribute(NotiFyStatus status, int64_t otherwise) const;

  int32_t Level() const { return TryGetIntAttribute(NotiFyStatus::LEVEL, 0); }
  int32_t VipLv() const { return TryGetIntAttribute(NotiFyStatus::VIP, 0); }
  int32_t VipCurExp() const { return TryGetIntAttribute(NotiFyStatus::VIPCUREXP, 0); }
  int64_t OverFlowExp() const { return TryGetLongAttribute(NotiFyStatus::OVERFLOWEXP, 0); }
  void SetOverFlowExp(int64_t value) { SetAttribute(NotiFyStatus::OVERFLOWEXP, value, false); }

  Text StatusToKey(NotiFyStatus status) const;
  NotiFyStatus Key2Status(std::string_view key) const;
  // Whether the two share a bit.
  bool ContainsKey(NotiFyStatus status, NotiFyStatus mask) const;

  // ---- Observers ----

  void AttachObserver(const Observer& observer);
  void DetachObserver(const Observer& observer) { std::erase(mObservers, observer); }
  // The table's function "Notify" gets the status, this object and the table. One for each key.
  void AttachLuaObserver(const std::string& key, const Ref<Lua::Table>& table);
  void DetachLuaObserver(std::string_view key) { mLuaObservers.Remove(key); }
  // Tells those that are attached now, the scripts' last. A table without the function is an error that ends it.
  void Notify(NotiFyStatus status);

  // Only for a new login: drops attributes and observers.
  void Clear(bool reLogin, bool reConnect);
  void InitNetWork() {}
  void ReadRoleData() {}

  QUARN_DESCRIBED(UserData);

 private:
  HashMap<int64_t, Any> mAttributes;
  std::vector<Observer> mObservers;
  HashMap<std::string, Ref<Lua::Table>> mLuaObservers;
};
QUARN_DESCRIBED_ENUM(UserData::NotiFyStatus);

}  // namespace QuarnCore::Client
