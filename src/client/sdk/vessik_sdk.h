#pragma once

#include "engine/frame/per_engine.h"
#include "lua/references.h"

namespace QuarnCore::Client {

// The reporting SDK. This build reports nothing; the channel SDK calls the callback when a permission has been decided.
struct VessikSdk {
  static VessikSdk& Instance() {
    static VessikSdk instance;
    return instance;
  }

  static Ref<Lua::Function> permissionCallback() { return Engine::PerEngine<Permission>().callback; }
  static void requestPermission(Ref<Lua::Function> callback) {
    Engine::PerEngine<Permission>().callback = std::move(callback);
  }

  static void reportActive() {}
  static void reportRegister(Text /*userId*/, Text /*mode*/) {}
  static void reportLogin(Text /*userId*/, Text /*loginType*/) {}
  static void reportCreateRole(Text /*userId*/) {}
  static void reportOrder(Text /*userId*/, Text /*transactionId*/, Text /*currencyType*/, float /*currencyAmount*/,
                          Text /*goodsType*/, Text /*goodsName*/, Text /*goodsId*/, bool /*isVirtualCurrency*/,
                          Text /*payChannel*/) {}
  static void reportRecharge(Text /*userId*/, Text /*paymentType*/, Text /*transactionId*/, Text /*currencyType*/,
                             float /*currencyAmount*/, Text /*goodsType*/, Text /*goodsName*/, Text /*goodsId*/) {}
  static void reportCustom(Text /*userId*/, Text /*eventType*/, Text /*value*/) {}

 private:
  struct Permission {
    Ref<Lua::Function> callback;
  };
};

}  // namespace QuarnCore::Client
