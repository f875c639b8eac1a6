/*
 * Checks which text a response ends up with for its code. TextOf builds a response, lets EndRead
 * complete it and hands back s2c_msg, while the manager loads, saves and looks up texts by class
 * name and code. TextOf isn't given the manager, yet texts that the manager has loaded turn up in
 * its results. The last tests cover success and very deep nesting.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "files/properties.h"
#include "io/codec/clone_utils.h"
#include "io/memory_streams.h"
#include "net/messages/message_code_manager.h"
#include "protocol/client/chat.h"
#include "protocol/client/fight.h"
#include "protocol/client/guild.h"
#include "protocol/client/guild_hunter.h"
#include "protocol/serializer.h"

namespace Tabrine::Core::Protocol::Client {
namespace {

using namespace QuarnCore;
using QuarnCore::Protocol::MessageCodeManager;
using QuarnCore::Protocol::Response;

class ResponseText : public testing::Test {
 protected:
  template <class T>
  static Text TextOf(int32_t code, Ref<Response> inner = nullptr, Text text = std::nullopt) {
    // All fields have to be set before EndRead, which picks the text from the code and the inner
    // response.
    T response;
    response.s2c_code = code;
    response.s2c_msg = std::move(text);
    response.InnerResponse = std::move(inner);
    response.EndRead();
    return response.s2c_msg;
  }

  Serializer registry_;
  // Built from registry_, so it has to be declared after it: members are initialised in the order
  // of their declaration.
  MessageCodeManager manager_{registry_};
};

TEST_F(ResponseText, ComesFromTheClassAndItsBases) {
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(506), "公会名称被占用！");
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(200), "成功");
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(500), "未知错误");
  EXPECT_EQ(TextOf<ClientChatAddMessageResponse>(600), std::nullopt);
  // An empty text counts as a text and stays, whereas std::nullopt is filled in where the code has
  // one.
  EXPECT_EQ(TextOf<ClientChatAddMessageResponse>(501, nullptr, ""), "");
  // The base's text wins over the class's own.
  EXPECT_EQ(TextOf<ClientNewGuildBossReceiveRewardBoxResponse>(505), "该功能未开启，不能扫荡");
  EXPECT_EQ(TextOf<ClientNewGuildBossReceiveRewardBoxResponse>(506), "奖励已经领取");
  EXPECT_EQ(manager_.GetCodeMessage("Unknown.Class", 501), "");
}

TEST_F(ResponseText, IsLoadedAndSaved) {
  // The process id keeps test runs apart that go on at the same time.
  const std::string folder = testing::TempDir() + "response_texts_" + std::to_string(getpid());
  const std::string path = folder + "/inner/codes.properties";
  const std::string name = TypeOf<ClientCreateGuildResponse>().FullName();
  manager_.Load(path);  // not there: nothing changes
  manager_.Save(path);
  Properties texts = *Properties::LoadFromResource(path);
  EXPECT_EQ(texts.At(name + ":506"), "公会名称被占用！");
  texts.Put(name + ":506", "Taken");
  texts.Put(name + ":12345", "No code of the class");
  texts.Put("Unknown.Class:7", "Loaded");
  texts.Put(std::string(TypeOf<std::string>().DefinitionName()) + ":7", "Loaded");
  // The stream is a temporary, so the file is flushed and closed at the end of this statement,
  // before Load reads it.
  std::ofstream(path) << texts.ToString();
  manager_.Load(path);
  std::filesystem::remove_all(folder);

  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(506), "Taken");
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(12345), std::nullopt);
  EXPECT_EQ(TextOf<ClientNewGuildBossReceiveRewardBoxResponse>(506), "奖励已经领取");
  EXPECT_EQ(manager_.GetCodeMessage("Unknown.Class", 7), "Loaded");
  EXPECT_EQ(manager_.GetCodeMessage("Unknown.Class", 8), "");
  // The name of a known type without such a code gets nothing from the file, unlike the unknown
  // name above.
  EXPECT_EQ(manager_.GetCodeMessage(TypeOf<std::string>(), 7), "");
}

TEST_F(ResponseText, HoldsFieldsOfTheResponse) {
  using QuarnCore::Protocol::MessageCodeAttribute;
  const Type& type = TypeOf<ClientSendMailToGuildResponse>();
  // The number in braces is a place in names: {0} is s2c_leftSecond, here 30, and {1} is s2c_msg,
  // here "Wait".
  const std::string_view names[] = {"s2c_leftSecond", "s2c_msg"}, missing[] = {"s2c_none"};
  const MessageCodeAttribute wait("{1}: {0} s", names), damaged("{0}", missing);
  ClientSendMailToGuildResponse response(501, 30);
  response.s2c_msg = "Wait";
  EXPECT_EQ(MessageCodeManager::ErrorCode(type, 501, wait).GetCodeMessage(response), "Wait: 30 s");
  // A field name that the class lacks fails as soon as the ErrorCode is made, before any response
  // is formatted.
  EXPECT_THROW(MessageCodeManager::ErrorCode(type, 501, damaged), Exception);
}

TEST_F(ResponseText, OfAnInnerResponse) {
  const auto inner = [](int32_t code, Text text = std::nullopt) {
    auto response = New<ClientChatAddMessageResponse>();
    response->s2c_code = code;
    response->s2c_msg = std::move(text);
    return response;
  };
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(500, inner(501)), "聊天频道已存在");
  // The inner response has no text for 600, so the outer class's own text for 500 is used.
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(500, inner(600)), "未知错误");
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(999, inner(600, "own")), "own");
  EXPECT_EQ(TextOf<ClientCreateGuildResponse>(999, inner(501)), std::nullopt);  // not completed for other codes
}

TEST_F(ResponseText, Success) {
  FightResponse response;
  EXPECT_TRUE(Response::CheckSuccess(New<FightResponse>()));
  EXPECT_FALSE(Response::CheckSuccess(nullptr));
  response.s2c_code = FightResponse::CODE_SKIP_VIP_ERR;
  EXPECT_FALSE(response.IsSuccess());
  response.s2c_msg = "no";
  EXPECT_EQ(response.ToString(), "FightResponse: 107 : no");
  EXPECT_EQ(ClientCreateGuildRequest().ToString(), "ClientCreateGuildRequest");
}

// Responses inside responses, far deeper than any stack.
TEST_F(ResponseText, NestingWithoutEnd) {
  constexpr int kDepth = 200'000;
  IO::MemoryOutputStream output(&registry_);
  // Each round writes a type number, a code and no text. The next round's type number then stands
  // where the inner response is read, so the data nests 200,000 deep.
  for (int i = 0; i < kDepth; ++i) {
    output.PutS32(registry_.GetTypeID(TypeOf<ClientResponse>()));
    output.PutS32(500);
    output.PutUTF(std::nullopt);
  }
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), &registry_);
  EXPECT_THROW(input.GetObj<Response>(), Exception);

  // Built from the inside out. The innermost response keeps its initial code, and its text has to
  // pass through every 500 around it to reach the outermost one.
  Ref<Response> chain = New<ClientResponse>();
  for (int i = 0; i < kDepth; ++i) {
    auto outer = New<ClientResponse>();
    outer->s2c_code = 500;
    outer->InnerResponse = std::move(chain);
    chain = std::move(outer);
  }
  chain->EndRead();
  EXPECT_EQ(chain->s2c_msg, "成功");
  EXPECT_THROW(IO::CloneUtils::Clone(registry_, chain), Exception);
  // Releases the whole chain within the test, so that its destruction is tried at this depth too.
  chain.reset();
}

}  // namespace
}  // namespace Tabrine::Core::Protocol::Client
