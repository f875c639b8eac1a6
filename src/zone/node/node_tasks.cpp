/*
 * Queues closures under one lock and hands them over as a batch, in the order they came. Closing
 * takes the same lock, so a task is either queued before the close or turned away. Add then
 * throws, while Offer passes the error to the task's own handler after the lock is released.
 */
#include "zone/node/node_tasks.h"

namespace QuarnCore::Game3D::Host {
namespace {

InvalidOperationError ZoneIsShutdown() {
  return InvalidOperationError("Zone is Shutdown");
}

}  // namespace

void NodeTasks::Item::Refuse() const {
  if (refused) refused(std::make_exception_ptr(ZoneIsShutdown()));
}

// Moves from `item` only on success. After a false it is still whole, which Offer needs in order
// to call Refuse on it.
bool NodeTasks::TryAdd(Item& item) {
  const std::lock_guard guard(lock_);
  if (closed_) return false;
  waiting_.push_back(std::move(item));
  return true;
}

void NodeTasks::Add(Task run) {
  Item item{std::move(run), nullptr};
  if (!TryAdd(item)) throw ZoneIsShutdown();
}

void NodeTasks::Offer(Task run, Failure refused) {
  Item item{std::move(run), std::move(refused)};
  if (!TryAdd(item)) item.Refuse();
}

void NodeTasks::Close() {
  const std::lock_guard guard(lock_);
  closed_ = true;
}

std::deque<NodeTasks::Item> NodeTasks::TakeAll() {
  const std::lock_guard guard(lock_);
  // Leaves an empty queue behind, so a task added while the batch runs waits for the next call.
  return std::exchange(waiting_, {});
}

void NodeTasks::ListenTo(IZoneNodeServer& server, const Ref<NodeTasks>& tasks, IZoneNodeServer::InvokeHandler invoke,
                         IZoneNodeServer::CallHandler call) {
  server.ListenGameServerRpcInvoke([=](const Ref<Object>& msg) { tasks->Offer([=] { invoke(msg); }); });
  server.ListenGameServerRpcCall([=](const Ref<Object>& msg, const IZoneNodeServer::RpcCallback& callback) {
    tasks->Offer([=] { call(msg, callback); },
                 [=](const std::exception_ptr& error) {
                   if (callback) callback(nullptr, error);
                 });
  });
}

}  // namespace QuarnCore::Game3D::Host
