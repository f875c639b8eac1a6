#pragma once

#include <optional>

#include "reflection/type.h"

// Marks that the classes of the protocol carry. Apart from the response codes nothing in the client acts on them: they
// belong to the model that the client shares with the server.

namespace QuarnCore::ORM {

enum class PersistStrategy : int32_t {
  CacheInMemory = 0,
  LoadImmediately = 1,
  SaveImmediately = 2,
  SaveLoadImmediately = 3,
  Primary = 4,
};

// A class whose objects the store keeps.
struct PersistTypeAttribute : Attribute {
  std::optional<std::string_view> Flag;

  constexpr explicit PersistTypeAttribute(std::optional<std::string_view> flag = {}) : Flag(flag) {}
  constexpr std::string_view AttributeName() const override { return "PersistTypeAttribute"; }
};

// How the store keeps a field.
struct PersistFieldAttribute : Attribute {
  PersistStrategy Strategy;
  std::optional<std::string_view> Flag;

  constexpr explicit PersistFieldAttribute(PersistStrategy strategy, std::optional<std::string_view> flag = {})
      : Strategy(strategy), Flag(flag) {}
  constexpr std::string_view AttributeName() const override { return "PersistFieldAttribute"; }

  static bool IsPersistenceStrategy(const MemberInfo& field, PersistStrategy strategy);
  static bool IsCacheInMemory(const MemberInfo& field);
  static bool IsLoadImmediately(const MemberInfo& field);
  static bool IsSaveImmediately(const MemberInfo& field);
  static bool IsSaveLoadImmediately(const MemberInfo& field);
  static bool IsPrimary(const MemberInfo& field);
};

struct PersistNotNullAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "PersistNotNullAttribute"; }
};

// Whether the store keeps a record as an object of its own or as a value inside its owner.
struct IObjectMapping {};
struct IStructMapping {};
template <class D>
void Describe(D& d, IObjectMapping*) {
  d.Interface("QuarnCore.ORM.IObjectMapping");
}
template <class D>
void Describe(D& d, IStructMapping*) {
  d.Interface("QuarnCore.ORM.IStructMapping");
}

}  // namespace QuarnCore::ORM

namespace Tabrine::Core::ORM {

struct SerializeEnumAttribute : QuarnCore::Attribute {
  constexpr std::string_view AttributeName() const override { return "SerializeEnumAttribute"; }
};

// A field that is no longer used but still travels in its place.
struct ObsoleteAttribute : QuarnCore::Attribute {
  constexpr std::string_view AttributeName() const override { return "ObsoleteAttribute"; }
};

// The role value (a SyncClientRoleDataType) that carries changes of the field to the client, as 32 or 64 bits.
struct SyncClientDataAttribute : QuarnCore::Attribute {
  int32_t dataType;

  template <class E>
  constexpr explicit SyncClientDataAttribute(E type) : dataType(static_cast<int32_t>(type)) {}
  constexpr std::string_view AttributeName() const override { return "SyncClientDataAttribute"; }
};
struct SyncClientData64Attribute : QuarnCore::Attribute {
  int32_t dataType;

  template <class E>
  constexpr explicit SyncClientData64Attribute(E type) : dataType(static_cast<int32_t>(type)) {}
  constexpr std::string_view AttributeName() const override { return "SyncClientData64Attribute"; }
};

struct IPublicSnap;
template <class D>
void Describe(D& d, IPublicSnap*) {
  d.Interface("Tabrine.Core.ORM.IPublicSnap");
}

}  // namespace Tabrine::Core::ORM

namespace Tabrine::Core::Protocol {

// On requests: the response that answers, and how the server takes the request.
struct RequestMsgAttribute : QuarnCore::Attribute {
  const QuarnCore::Type& (*responseMsgType)();
  bool dispatch;
  bool async;
  bool spreadParams;

  constexpr RequestMsgAttribute(const QuarnCore::Type& (*responseMsgType)(), bool dispatch, bool async,
                                bool spreadParams)
      : responseMsgType(responseMsgType), dispatch(dispatch), async(async), spreadParams(spreadParams) {}
  constexpr std::string_view AttributeName() const override { return "RequestMsgAttribute"; }
};

struct ResponseMsgAttribute : QuarnCore::Attribute {
  bool errormsg;

  constexpr explicit ResponseMsgAttribute(bool errormsg) : errormsg(errormsg) {}
  constexpr std::string_view AttributeName() const override { return "ResponseMsgAttribute"; }
};

}  // namespace Tabrine::Core::Protocol

namespace Tabrine::Core::Protocol::Client {

// The stage of the connection that a message belongs to.
struct IConnectorProtocol {};
struct ISessionProtocol {};
struct ILogicProtocol {};
template <class D>
void Describe(D& d, IConnectorProtocol*) {
  d.Interface("Tabrine.Core.Protocol.Client.IConnectorProtocol");
}
template <class D>
void Describe(D& d, ISessionProtocol*) {
  d.Interface("Tabrine.Core.Protocol.Client.ISessionProtocol");
}
template <class D>
void Describe(D& d, ILogicProtocol*) {
  d.Interface("Tabrine.Core.Protocol.Client.ILogicProtocol");
}

}  // namespace Tabrine::Core::Protocol::Client
