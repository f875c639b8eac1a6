#pragma once

#include <string>

#include "io/serializable.h"

// The roots of every message of the game server. The protocol model derives all requests, responses and notifications
// from them.
namespace QuarnCore::Protocol {

// Markers, which descriptions carry: any message, one sent to the server, one sent to the client, one that bots skip.
struct INetProtocol {
  QUARN_DESCRIBED(INetProtocol);
};
struct INetProtocolC2S {
  QUARN_DESCRIBED(INetProtocolC2S);
};
struct INetProtocolS2C {
  QUARN_DESCRIBED(INetProtocolS2C);
};
struct INetProtocolBotIgnore {
  QUARN_DESCRIBED(INetProtocolBotIgnore);
};

struct Request : IO::ISerializable {
  // The short name of the class.
  virtual std::string ToString() const;

  template <class D>
  static void Describe(D& d);
};

struct Notify : IO::ISerializable {
  template <class D>
  static void Describe(D& d);
};

struct Response : IO::ISerializable {
  static constexpr int32_t CODE_OK = 200;
  static constexpr int32_t CODE_ERROR = 500;

  int32_t s2c_code = CODE_OK;
  Text s2c_msg;
  // A response that explains this one, or null.
  Ref<Response> InnerResponse;

  Response() = default;
  Response(const Response&) = default;
  Response& operator=(const Response&) = default;
  // Unlinks a long chain of inner responses one by one.
  ~Response() override;

  bool IsSuccess() const { return s2c_code >= 200 && s2c_code <= 299; }
  static bool CheckSuccess(const Ref<Response>& response) { return response && response->IsSuccess(); }
  // "Class: code : text".
  virtual std::string ToString() const;
  // Gives a decoded response that came without a text the text of its code. An empty text counts as one.
  virtual void EndRead();

  template <class D>
  static void Describe(D& d);
};

}  // namespace QuarnCore::Protocol

namespace QuarnCore {
extern template const Type& TypeOf<Protocol::Request>();
extern template const Type& TypeOf<Protocol::Notify>();
extern template const Type& TypeOf<Protocol::Response>();
}  // namespace QuarnCore
