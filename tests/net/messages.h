/*
 * Declares the messages that the tests send: two pairs of request and response, three pushes in
 * one line of descent, and a type that the codec table leaves out. Each reports its own runtime
 * type and describes itself to a visitor, giving its name, its base and the fields it adds. The
 * numbers that stand for the types on the wire are kept apart from them, in the enum at the end.
 */
#pragma once

#include "io/registry/message_factory_generator.h"
#include "net/messages/message.h"

// The few messages that the tests of this folder exchange.
namespace Game {

using QuarnCore::Base;
using QuarnCore::Ref;
using QuarnCore::Text;
using QuarnCore::Type;
using QuarnCore::TypeOf;

struct Login : QuarnCore::Protocol::Request {
  Text token;

  const Type& RuntimeType() const override { return TypeOf<Login>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.Login", Base<Request>);
    d.Field("token", &Login::token);
  }
};

struct LoginAnswer : QuarnCore::Protocol::Response {
  const Type& RuntimeType() const override { return TypeOf<LoginAnswer>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.LoginAnswer", Base<Response>);
  }
};

struct Ask : QuarnCore::Protocol::Request {
  int32_t number = 0;

  const Type& RuntimeType() const override { return TypeOf<Ask>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.Ask", Base<Request>);
    d.Field("number", &Ask::number);
  }
};

struct Tell : QuarnCore::Protocol::Response {
  int32_t number = 0;

  const Type& RuntimeType() const override { return TypeOf<Tell>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.Tell", Base<Response>);
    d.Field("number", &Tell::number);
  }
};

// Three pushes, each derived from the one before.
struct News : QuarnCore::Protocol::Notify {
  Text text;

  const Type& RuntimeType() const override { return TypeOf<News>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.News", Base<Notify>);
    d.Field("text", &News::text);
  }
};

struct LocalNews : News {
  // Adds no field, but without its own override it would report itself as News.
  const Type& RuntimeType() const override { return TypeOf<LocalNews>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.LocalNews", Base<News>);
  }
};

struct Gossip : LocalNews {
  const Type& RuntimeType() const override { return TypeOf<Gossip>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.Gossip", Base<LocalNews>);
  }
};

// Has no codec.
struct Unknown : Ask {
  // Without this override it would pass for an Ask, which does have a codec.
  const Type& RuntimeType() const override { return TypeOf<Unknown>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.Unknown", Base<Ask>);
  }
};

// Counting on from 1 gives kAsk 3, kTell 4 and kGossip 7. The package tests expect some of these
// as plain digits, such as MsgRoute=4, so a new entry belongs behind kGossip. kNone has no row in
// the table.
enum Id { kLogin = 1, kLoginAnswer, kAsk, kTell, kNews, kLocalNews, kGossip, kNone = 99 };

Ref<QuarnCore::IO::MessageFactoryGenerator> Codec();

}  // namespace Game
