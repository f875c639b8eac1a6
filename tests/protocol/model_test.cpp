/*
 * Checks what the protocol types say about themselves at run time: the marks on requests and
 * stored fields, and the tables that tie role fields to synchronised values. The types are reached
 * through reflection, so a mark lost from a declaration fails here although the code still
 * compiles.
 */
#include <gtest/gtest.h>

#include "protocol/attributes.h"
#include "protocol/client/session.h"
#include "protocol/orm/hero.h"
#include "protocol/orm/inventory.h"
#include "protocol/orm/role.h"
#include "protocol/orm/sync_client_data_helper.h"
#include "protocol/serializer.h"
#include "reflection/access/property_util.h"

namespace Tabrine::Core {
namespace {

using namespace QuarnCore;

TEST(ProtocolModel, RequestsNameTheirAnswers) {
  const Serializer registry;
  // Counted so that the test can't pass by finding no marked type at all.
  int requests = 0;
  for (const IO::TypeCodec* codec : registry.AllTypes()) {
    // Looks at the marks of the type itself and passes over types without one, so the checks below
    // hold for marked requests.
    const auto* mark = FindAttribute<Protocol::RequestMsgAttribute>(codec->MessageType.OwnMarks());
    if (!mark) continue;
    ++requests;
    EXPECT_TRUE(TypeOf<QuarnCore::Protocol::Request>().Accepts(codec->MessageType));
    EXPECT_TRUE(TypeOf<QuarnCore::Protocol::Response>().Accepts(mark->responseMsgType()));
  }
  EXPECT_GT(requests, 0);
  const auto& ping = TypeOf<Protocol::Client::ClientPing>();
  const auto* mark = ping.FindMark<Protocol::RequestMsgAttribute>();
  EXPECT_EQ(&mark->responseMsgType(), &TypeOf<Protocol::Client::ClientPong>());
  EXPECT_FALSE(mark->dispatch);
  EXPECT_TRUE(TypeOf<Protocol::Client::ISessionProtocol>().Accepts(ping));
}

TEST(ProtocolModel, FieldsCarryTheMarksOfTheStore) {
  using QuarnCore::ORM::PersistFieldAttribute;
  // Returns a reference to the field that was looked up, so the names passed in have to exist in
  // HeroData.
  const auto field = [](const char* name) -> const FieldInfo& {
    return *Reflection::PropertyUtil::GetField(TypeOf<ORM::HeroData>(), name);
  };
  EXPECT_TRUE(PersistFieldAttribute::IsPrimary(field("Uuid")));
  EXPECT_TRUE(PersistFieldAttribute::IsCacheInMemory(field("Level")));
  EXPECT_FALSE(PersistFieldAttribute::IsCacheInMemory(field("PowerChange")));
}

TEST(ProtocolModel, RoleValuesFindTheirFields) {
  // References, not copies: Init runs after this line, and its entries have to show up in the same
  // tables.
  const auto& narrow = ORM::SyncClientDataHelper::FiledSyncAttrs;
  const auto& wide = ORM::SyncClientDataHelper::FiledSyncAttrs64;
  const auto field = [](const Type& type, const char* name) { return Reflection::PropertyUtil::GetField(type, name); };
  const Type& role = TypeOf<ORM::RoleData>();
  const Type& heroes = TypeOf<ORM::RoleHeroData>();
  // Fills the tables for both types before the lookups below.
  for (const Type* type : {&role, &heroes}) ORM::SyncClientDataHelper::Init(*type);
  // A field belongs to the table of its width: Level is in the narrow one, Coin in the wide one
  // and not in both.
  EXPECT_TRUE(narrow.ContainsKey(field(role, "Level")));
  EXPECT_FALSE(narrow.ContainsKey(field(role, "Coin")));
  EXPECT_TRUE(wide.ContainsKey(field(role, "Coin")));
  EXPECT_FALSE(narrow.ContainsKey(field(role, "FreeDiamond")));  // no value carries it
  EXPECT_EQ(narrow.At(field(heroes, "Step"))->dataType, 12);
}

}  // namespace
}  // namespace Tabrine::Core
