#pragma once

#include <functional>
#include <memory>

#include "io/io_stream_pool.h"
#include "net/dispatch/listener_callbacks.h"
#include "net/dispatch/route_table.h"

namespace QuarnCore::IO::Utils {

// Delivers pushes, decoded or not, to the handlers of route 0 and then to those of their own route, each in the form
// that it asks for. Any thread; handlers run on the one that notifies, and an error of one ends the delivery and
// reaches that caller. A push without a codec is dropped.
class NotifyInvokers {
 public:
  class NotifyHandler;
  using Callback = std::function<void(const Ref<ISerializable>& message)>;
  using BinaryCallback = std::function<void(const BinaryMessage& message)>;

  // The pool outlives this.
  explicit NotifyInvokers(IOStreamPool& codec) : codec(codec) {}
  virtual ~NotifyInvokers() = default;

  // The route is that of the type, if one is given. With `recursion_base_type` also those of the types registered below
  // it by now. The binary callback comes first.
  Ref<NotifyHandler> ListenPush(const Type* route_type, int32_t route_id, Callback cb, BinaryCallback cbb,
                                bool recursion_base_type);
  void Notify(const Ref<ISerializable>& msg);
  void Notify(const BinaryMessage& msg);
  // Disposes every handler.
  void ClearPush();

 protected:
  virtual Ref<NotifyHandler> CreatePushHandler(const Type* route_type, int32_t route_id, Callback cb,
                                               BinaryCallback cbb, bool recursion);

 private:
  using Table = Net::RouteTable<NotifyHandler>;

  const Ref<Table> push_handler = New<Table>();
  IOStreamPool& codec;
};

// One registration. It may outlive its owner.
class NotifyInvokers::NotifyHandler : private Net::ListenerCallbacks<Callback, BinaryCallback>,
                                      public std::enable_shared_from_this<NotifyHandler> {
 public:
  NotifyHandler(NotifyInvokers& client, const Type* route_type, int32_t route_id, Callback cb, BinaryCallback cbb,
                bool recursion);

  using ListenerCallbacks::IsBinary;
  bool IsDisposed() const { return IsClear(); }
  // It is not called again, not even by a delivery under way.
  void Dispose();
  void Invoke(const Ref<ISerializable>& message);
  void InvokeBin(const BinaryMessage& data);

  const int32_t RouteID;
  const Type* const RouteType;
  const bool IsRecursion;

 private:
  const WeakRef<Table> table_;
};

}  // namespace QuarnCore::IO::Utils
