#include "net/connector/push_handler.h"

#include "io/io_util.h"
#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {

PushHandler::PushHandler(WeakRef<GateConnector> client, int32_t route, PushCallback cb, BinaryPushCallback cbb,
                         bool recursion, bool once)
    : ListenerCallbacks(std::move(cb), std::move(cbb)),
      IsRecursion(recursion),
      client(std::move(client)),
      route(route),
      once_(once) {}

template <class Call>
void PushHandler::Guard(Call call) {
  GateConnector::Reporting(client, [&] {
    if (const auto callbacks = once_ ? Take() : Hold()) call(*callbacks);
  });
}

void PushHandler::Invoke(const Ref<IO::ISerializable>& message) {
  Guard([&](auto& callbacks) { callbacks.typed(message); });
}

void PushHandler::InvokeBin(const IO::BinaryMessage& message) {
  Guard([&](auto& callbacks) { callbacks.binary(message); });
}

void PushHandler::Clear() {
  Dispose();
  if (GateConnector* connector = Client()) connector->push_handler.Remove(shared_from_this());
}

void PushListeners::Add(const Ref<PushHandler>& listener) {
  const auto file = [&](int32_t route) {
    ArrayList<Ref<PushHandler>>* list = lists_.Find(route);
    if (!list) {
      lists_.Add(route, {});
      list = lists_.Find(route);
    }
    list->Add(listener);
  };
  std::lock_guard guard(lock_);
  file(listener->Route());
  if (!listener->IsRecursion) return;
  const IO::TypeCodec* base = codec_.GetCodec(listener->Route());
  if (!base) return;
  std::vector<const IO::TypeCodec*> sub_types;
  IO::IOUtil::GetAllSubTypes(codec_, base->MessageType, sub_types);
  for (const IO::TypeCodec* codec : sub_types) file(codec->MessageID);
}

void PushListeners::Remove(const Ref<PushHandler>& listener) {
  std::lock_guard guard(lock_);
  for (auto& entry : lists_) entry.Value.Remove(listener);
}

AutoReleaseList<Ref<PushHandler>> PushListeners::Of(int32_t route) const {
  auto listeners = CollectionObjectPool<Ref<PushHandler>>::AllocList();
  std::lock_guard guard(lock_);
  if (const auto* list = lists_.Find(route)) listeners->AddRange(*list);
  return listeners;
}

void PushListeners::Clear() {
  HashMap<int32_t, ArrayList<Ref<PushHandler>>> dropped;
  std::lock_guard guard(lock_);
  std::swap(dropped, lists_);
}

}  // namespace QuarnCore::SandrelClient
