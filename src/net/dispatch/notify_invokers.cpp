#include "net/dispatch/notify_invokers.h"

namespace QuarnCore::IO::Utils {

Ref<NotifyInvokers::NotifyHandler> NotifyInvokers::ListenPush(const Type* route_type, int32_t route_id, Callback cb,
                                                              BinaryCallback cbb, bool recursion_base_type) {
  const IExternalizableFactory& types = codec.Factory();
  if (route_type) {
    route_id = types.GetTypeID(*route_type);
  } else if (route_id != 0) {
    route_type = types.GetType(route_id);
  }
  const auto handler = CreatePushHandler(route_type, route_id, std::move(cb), std::move(cbb), recursion_base_type);
  push_handler->Add(handler, Net::RoutesWithSubTypes(types, route_id, recursion_base_type ? route_type : nullptr));
  return handler;
}

Ref<NotifyInvokers::NotifyHandler> NotifyInvokers::CreatePushHandler(const Type* route_type, int32_t route_id,
                                                                     Callback cb, BinaryCallback cbb, bool recursion) {
  return New<NotifyHandler>(*this, route_type, route_id, std::move(cb), std::move(cbb), recursion);
}

void NotifyInvokers::Notify(const Ref<ISerializable>& msg) {
  const TypeCodec* type = msg ? codec.Factory().GetCodec(msg->RuntimeType()) : nullptr;
  if (!type) return;
  const auto handlers = push_handler->Of({0, type->MessageID});
  for (const Ref<NotifyHandler>& handler : *handlers) {
    handler->IsBinary() ? handler->InvokeBin(codec.EncodeBinary(*msg, *type)) : handler->Invoke(msg);
  }
}

void NotifyInvokers::Notify(const BinaryMessage& msg) {
  if (msg.IsNoRoute() || !codec.Factory().GetCodec(msg.Route())) return;
  const auto handlers = push_handler->Of({0, msg.Route()});
  for (const Ref<NotifyHandler>& handler : *handlers) {
    if (handler->IsDisposed()) continue;
    handler->IsBinary() ? handler->InvokeBin(msg) : handler->Invoke(codec.ToSerializable<ISerializable>(msg));
  }
}

void NotifyInvokers::ClearPush() {
  for (const auto& route : push_handler->Clear()) {
    for (const Ref<NotifyHandler>& handler : route.Value) handler->Dispose();
  }
}

NotifyInvokers::NotifyHandler::NotifyHandler(NotifyInvokers& client, const Type* route_type, int32_t route_id,
                                             Callback cb, BinaryCallback cbb, bool recursion)
    : ListenerCallbacks(std::move(cb), std::move(cbb)),
      RouteID(route_id),
      RouteType(route_type),
      IsRecursion(recursion),
      table_(client.push_handler) {}

void NotifyInvokers::NotifyHandler::Dispose() {
  const Ref<NotifyHandler> self = shared_from_this();
  if (const Ref<Table> table = table_.lock()) table->Remove(self);
  Take();
}

void NotifyInvokers::NotifyHandler::Invoke(const Ref<ISerializable>& message) {
  const auto callbacks = Hold();
  if (callbacks && callbacks->typed) callbacks->typed(message);
}

void NotifyInvokers::NotifyHandler::InvokeBin(const BinaryMessage& data) {
  const auto callbacks = Hold();
  if (callbacks && callbacks->binary) callbacks->binary(data);
}

}  // namespace QuarnCore::IO::Utils
