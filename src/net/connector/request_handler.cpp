#include "net/connector/request_handler.h"

#include "core/cutils.h"
#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {

RequestHandler::RequestHandler(GateConnector& client, std::string route, uint32_t send_id, ResponseCallback callback,
                               BinaryResponseCallback callback_bin)
    : Route(std::move(route)),
      client(&client),
      send_id(send_id),
      callback(std::move(callback)),
      callback_bin(std::move(callback_bin)),
      start_time_ms(CUtils::TickTimeMS()) {}

void RequestHandler::Invoke(const Ref<IO::ISerializable>& response) const {
  client->Reporting([&] { callback(nullptr, response); });
}

void RequestHandler::InvokeBin(const IO::BinaryMessage& response) const {
  client->Reporting([&] { callback_bin(nullptr, response); });
}

void RequestHandler::Invoke(const Ref<GateException>& error) const {
  client->Reporting([&] { callback ? callback(error, nullptr) : callback_bin(error, IO::BinaryMessage::Null()); });
}

void PendingRequests::Add(RequestHandler request) {
  const uint32_t send_id = request.SendID();
  std::lock_guard guard(lock_);
  if (closed_) throw InvalidOperationError("The connector is disposed");
  requests_.Add(send_id, std::move(request));
}

bool PendingRequests::TryTake(uint32_t send_id, RequestHandler& request) {
  std::lock_guard guard(lock_);
  return requests_.TryRemove(send_id, request);
}

PendingRequests::List PendingRequests::TakeAll() {
  auto list = CollectionObjectPool<RequestHandler>::AllocList();
  std::lock_guard guard(lock_);
  for (auto& entry : requests_) list->Add(std::move(entry.Value));
  requests_.Clear();
  return list;
}

PendingRequests::List PendingRequests::TakeExpired(int32_t timeout_ms, int64_t now_ms) {
  auto list = CollectionObjectPool<RequestHandler>::AllocList();
  std::lock_guard guard(lock_);
  for (auto& entry : requests_) {
    if (entry.Value.CheckTimeout(timeout_ms, now_ms)) list->Add(std::move(entry.Value));
  }
  for (const RequestHandler& request : *list) requests_.Remove(request.SendID());
  return list;
}

void PendingRequests::Close() {
  std::lock_guard guard(lock_);
  closed_ = true;
}

int32_t PendingRequests::Count() const {
  std::lock_guard guard(lock_);
  return requests_.Count();
}

}  // namespace QuarnCore::SandrelClient
