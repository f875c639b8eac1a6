#include "net/messages/message.h"

#include "core/text/number_text.h"
#include "io/codec/wire_codec.h"
#include "net/messages/message_code_manager.h"

namespace QuarnCore::Protocol {

QUARN_DESCRIBE(INetProtocol) {
  d.Interface("QuarnCore.Protocol.INetProtocol");
}
QUARN_DESCRIBE(INetProtocolC2S) {
  d.Interface("QuarnCore.Protocol.INetProtocolC2S");
}
QUARN_DESCRIBE(INetProtocolS2C) {
  d.Interface("QuarnCore.Protocol.INetProtocolS2C");
}
QUARN_DESCRIBE(INetProtocolBotIgnore) {
  d.Interface("QuarnCore.Protocol.INetProtocolBotIgnore");
}

template <class D>
void Request::Describe(D& d) {
  d.Class("QuarnCore.Protocol.Request", Base<IO::ISerializable>, Mark::Data, Implements<INetProtocol, INetProtocolC2S>);
}
template <class D>
void Notify::Describe(D& d) {
  d.Class("QuarnCore.Protocol.Notify", Base<IO::ISerializable>, Mark::Data, Implements<INetProtocol>);
}
template <class D>
void Response::Describe(D& d) {
  d.Class("QuarnCore.Protocol.Response", Base<IO::ISerializable>, Mark::Data,
          Implements<INetProtocol, INetProtocolS2C>);
  d.Constant("CODE_OK", &Response::CODE_OK, MessageCodeAttribute("成功"));
  d.Constant("CODE_ERROR", &Response::CODE_ERROR, MessageCodeAttribute("未知错误"));
  d.Field("s2c_code", &Response::s2c_code);
  d.Field("s2c_msg", &Response::s2c_msg);
  d.Field("InnerResponse", &Response::InnerResponse);
}

std::string Request::ToString() const {
  return std::string(RuntimeType().Name());
}

std::string Response::ToString() const {
  return std::string(RuntimeType().Name()) + ": " + ToText(s2c_code) + " : " + s2c_msg.value_or("");
}

Response::~Response() {
  Ref<Response> next = std::move(InnerResponse);
  while (next && next.use_count() == 1) next = std::exchange(next->InnerResponse, nullptr);
}

void Response::EndRead() {
  // Those whose text comes from the next one, which has to be complete first.
  std::vector<Response*> chain;
  for (Response* each = this; each; each = each->InnerResponse.get()) {
    chain.push_back(each);
    if (each->s2c_msg || (each->s2c_code != CODE_OK && each->s2c_code != CODE_ERROR)) break;
  }
  for (size_t i = chain.size(); i-- > 0;) {
    Response& each = *chain[i];
    if (!each.s2c_msg && i + 1 < chain.size()) each.s2c_msg = chain[i + 1]->s2c_msg;
    if (!each.s2c_msg) each.s2c_msg = MessageCodeManager::Instance().GetCodeMessage(each);
    if (!each.s2c_msg && each.InnerResponse) each.s2c_msg = each.InnerResponse->s2c_msg;
  }
}

}  // namespace QuarnCore::Protocol

namespace QuarnCore {
template const Type& TypeOf<Protocol::Request>();
template const Type& TypeOf<Protocol::Notify>();
template const Type& TypeOf<Protocol::Response>();
}  // namespace QuarnCore

// The codecs of all messages begin with those of their bases.
#define QUARN_BASE_CODEC(Message)                                     \
  template void WriteFields<Message>(IOutputStream&, const Message&); \
  template void ReadFields<Message>(IInputStream&, Message&);         \
  template void CopyFields<Message>(const IExternalizableFactory&, const Message&, Message&)

namespace QuarnCore::IO {
QUARN_BASE_CODEC(Protocol::Request);
QUARN_BASE_CODEC(Protocol::Notify);
QUARN_BASE_CODEC(Protocol::Response);
}  // namespace QuarnCore::IO
