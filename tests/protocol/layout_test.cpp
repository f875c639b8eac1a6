/*
 * Pins down the exact bytes of chosen messages and records, and the errors for values or bytes
 * that do not fit. Expected bytes are written as hex text: WithHead includes the type id in front
 * of an object, Body calls the codec directly and leaves it out. Read goes the other way and
 * builds an object from a type id and raw bytes. Numbers stand with their lowest byte first, so a
 * changed field order or width shows up as a changed string.
 */
#include <gtest/gtest.h>

#include "io/memory_streams.h"
#include "protocol/client/archives.h"
#include "protocol/client/arena_pinnacle.h"
#include "protocol/client/arena_valor.h"
#include "protocol/client/battle.h"
#include "protocol/client/bounty.h"
#include "protocol/client/chat.h"
#include "protocol/client/common.h"
#include "protocol/client/enums.h"
#include "protocol/client/guild.h"
#include "protocol/client/maze.h"
#include "protocol/client/role.h"
#include "protocol/client/secret_cave.h"
#include "protocol/client/session.h"
#include "protocol/client/void_guest.h"
#include "protocol/data/enums.h"
#include "protocol/data/hero.h"
#include "protocol/data/item.h"
#include "protocol/data/secret_cave.h"
#include "protocol/orm/account.h"
#include "protocol/orm/hero.h"
#include "protocol/serializer.h"

namespace Tabrine::Core::Protocol::Client {
namespace {

using namespace QuarnCore;

const Serializer& Registry() {
  static const Serializer registry;
  return registry;
}

// Gives two capital digits a byte with one space between, so n bytes make 3n - 1 characters and an
// empty buffer makes an empty text.
std::string Hex(const IO::MemoryOutputStream& output) {
  std::string text;
  for (const uint8_t byte : output.Buffer()->Bytes()) {
    if (!text.empty()) text += ' ';
    // The upper four bits pick the first digit, the lower four the second: 200 becomes C8.
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  return text;
}

std::string WithHead(const Object& value) {
  IO::MemoryOutputStream output(&Registry());
  output.PutObj(&value);
  return Hex(output);
}

// What a package carries of a message: its codec's own bytes.
std::string Body(const Object& value) {
  IO::MemoryOutputStream output(&Registry());
  Registry().GetCodec(value.RuntimeType())->DoWrite(output, value);
  return Hex(output);
}

template <class T>
T Make(void (*fill)(T&)) {
  // The lambdas capture nothing, so they convert to the plain function pointer; T has to be named
  // by the caller, as it can't be deduced from a lambda.
  T value;
  fill(value);
  return value;
}

TEST(ProtocolLayout, MessagesByteForByte) {
  // After the four bytes of the type id comes the text: its length 3 in two bytes, then two bytes
  // for each character. FF FF is a text that is null, and the session id 7 closes the message.
  EXPECT_EQ(WithHead(Make<ClientEnterServerRequest>([](auto& m) {
              m.c2s_accountUUID = "abc";
              m.c2s_sessionId = 7;
            })),
            "01 20 03 00 03 00 61 00 62 00 63 00 FF FF 00 07 00 00 00");
  // A fresh response already holds the code 200, which is C8; the FF bytes after it stand for
  // members that are null.
  EXPECT_EQ(Body(ClientGetCDKResponse()), "C8 00 00 00 FF FF FF FF FF FF FF FF FF FF");
  // The stage is a declared enumeration and takes the single byte 06 between the region and the
  // text.
  EXPECT_EQ(Body(Make<ClientGetArenaPinnacleFightRecordRequest>([](auto& m) {
              m.c2s_requestId = 9;
              m.c2s_RegionId = 2;
              m.c2s_Stage = SyncClientPinnacleStageType::Ro16;
              m.c2s_RoleUUID = "ab";
              m.c2s_GroupId = 4;
            })),
            "09 00 00 00 02 00 00 00 06 02 00 61 00 62 00 04 00 00 00");
  // After the three numbers the map gives its count 1 and the key 5; the list under it gives its
  // own count 1 and then the text "a" as 01 00 61 00. The last four zero bytes belong to what the
  // lambda leaves alone.
  EXPECT_EQ(Body(Make<ClientGetBountyOptRequest>([](auto& m) {
              m.c2s_requestId = 1;
              m.c2s_opt = 2;
              m.c2s_bountyType = 3;
              m.c2s_GridHeros->Add(5, New<ArrayList<Text>>(std::initializer_list<Text>{"a"}));
            })),
            "01 00 00 00 02 00 00 00 03 00 00 00 01 00 00 00 05 00 00 00 01 00 00 00 01 00 61 00 00 00 00 00");
  EXPECT_EQ(Body(Make<ClientGuildSecretCaveLogRequest>([](auto& m) {
              m.c2s_requestId = 4;
              m.c2s_area = 2;
              m.c2s_serverId = "a";
            })),
            "04 00 00 00 02 00 00 00 01 00 61 00 FF FF");
  EXPECT_EQ(Body(ArenaPinnacleStageRefreshNotify(SyncClientPinnacleStageType::ChampionshipFinals)), "09");
  // A message without content has an empty body, so on the wire only its type id tells that it was
  // sent.
  EXPECT_EQ(Body(ClientPing()), "");
}

TEST(ProtocolLayout, RecordsByteForByte) {
  // The constructor takes the level before the rank; they travel the other way round.
  EXPECT_EQ(Body(Data::ItemInstanceData(1, 2, 3, 40, 5)),
            "01 00 00 00 02 00 00 00 03 00 00 00 05 00 00 00 28 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00");
  // The first four bytes are the type id of the nested ultimate, followed by its 3 and 2. The null
  // skill is FF FF FF FF, and so is the null entry in roguelike, which still counts as one
  // element.
  EXPECT_EQ(Body(Make<SkillAll>([](auto& m) {
              m.ultimate->cfgid = 3;
              m.ultimate->level = 2;
              m.skill = nullptr;
              m.roguelike->Add(nullptr);
            })),
            "B0 2F CE 4B 03 00 00 00 02 00 00 00 FF FF FF FF 01 00 00 00 FF FF FF FF 00 00 00 00");
  // A declared enumeration is one byte, a number that holds one four.
  EXPECT_TRUE(Body(Make<ClientActiveHeroRequest>([](auto& m) {
                m.heroQuality = 1;
                m.heroStatus = Data::HeroStatus::PERMANENTLY_ACTIVATED;
              })).ends_with(" 01 00 00 00 03"));
  ClientCommonNotify nothing;
  // 61 bytes as hex text: 61 pairs and 60 spaces, 182 characters.
  EXPECT_EQ(Body(nothing).size(), 61 * 3 - 1);

  ORM::HeroData hero;
  const std::string plain = Body(hero);
  // PowerInfo stays out of the bytes, so setting it must not change them.
  hero.PowerInfo = New<Data::HeroDataTmp>();
  EXPECT_EQ(Body(hero), plain);
}

TEST(ProtocolLayout, ObjectsKeepTheirOwnClass) {
  ORM::CDKInfo code;
  code.Require = New<ORM::ClientRequireData>();
  // Two zeros: the array has to come back with its length, and the key that was not set as null,
  // not as an empty text.
  code.Require->minval = New<Array<int32_t>>(2);
  IO::MemoryOutputStream output(&Registry());
  output.PutObj(&code);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &Registry());
  const auto read = input.GetObj<ORM::CDKInfo>();
  ASSERT_TRUE(As<ORM::ClientRequireData>(read->Require));
  EXPECT_EQ(read->Require->minval->Length(), 2);
  EXPECT_EQ(read->Require->key, nullptr);
}

// Reads the body of a T from bytes.
template <class T>
Ref<T> Read(std::vector<uint8_t> bytes) {
  IO::MemoryOutputStream output(&Registry());
  // Puts the type id in front, as GetObj needs it to choose the codec; the bytes given are the
  // body alone.
  output.PutS32(Registry().GetTypeID(TypeOf<T>()));
  output.PutRawData(bytes);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &Registry());
  return input.GetObj<T>();
}

TEST(ProtocolLayout, Refusals) {
  ClientActiveHeroRequest request;
  // An enumeration travels as one byte, which ends at 255. Cutting 256 down would send 0, another
  // valid value, so the write has to throw.
  request.heroStatus = static_cast<Data::HeroStatus>(256);
  EXPECT_THROW(Body(request), OverflowError);
  // Cut short before a last field of one byte.
  EXPECT_TRUE(Read<ClientGetArenaValorDataRequest>({1, 0, 0, 0, 1})->c2s_IsEntrance);
  // The four bytes are used up by the request id, and nothing is left for the flag.
  EXPECT_THROW(Read<ClientGetArenaValorDataRequest>({1, 0, 0, 0}), EOFException);
  // A text key that is none.
  EXPECT_THROW(
      Read<ClientQueryAlLRedDotInfoResponse>({200, 0, 0, 0, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255,  //
                                              1,   0, 0, 0, 255, 255, 1}),
      ArgumentNullError);
}

TEST(ProtocolLayout, ServerTimeMayLieBehind) {
  ClientGetServerTimeOffsetResponse response;
  // A negative span, so the sign has to survive the trip as well as the size.
  response.s2c_TimeOffset = TimeSpan(-1500 * TimeSpan::TicksPerMillisecond);
  IO::MemoryOutputStream output(&Registry());
  output.PutObj(&response);
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &Registry());
  EXPECT_EQ(input.GetObj<ClientGetServerTimeOffsetResponse>()->s2c_TimeOffset, response.s2c_TimeOffset);
}

}  // namespace
}  // namespace Tabrine::Core::Protocol::Client
