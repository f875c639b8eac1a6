#pragma once

#include <atomic>
#include <deque>
#include <exception>
#include <functional>
#include <mutex>

#include "zone/node/node_host.h"

namespace QuarnCore::Game3D::Host {

// The work that waits for a node's next step: the one way into a running zone from other threads. Its lock is its own,
// so nobody waits for a step, however long those take. The host's handlers share it, and may outlive the node.
class NodeTasks {
 public:
  using Task = std::function<void()>;
  using Failure = std::function<void(const std::exception_ptr& error)>;

  // Exactly one of the two is called.
  struct Item {
    // Tells "Zone is Shutdown", if anyone wants to know.
    void Refuse() const;

    Task run;
    Failure refused;
  };

  // An InvalidOperationError "Zone is Shutdown" once it is closed.
  void Add(Task run);
  // That error goes to `refused` instead: at once, or when the node ends before the task has run.
  void Offer(Task run, Failure refused = nullptr);
  void Close();
  bool IsClosed() const { return closed_; }
  std::deque<Item> TakeAll();

  // Turns what the game server sends into tasks. A call that is refused is answered with the error.
  static void ListenTo(IZoneNodeServer& server, const Ref<NodeTasks>& tasks, IZoneNodeServer::InvokeHandler invoke,
                       IZoneNodeServer::CallHandler call);

 private:
  bool TryAdd(Item& item);

  std::mutex lock_;
  std::deque<Item> waiting_;
  std::atomic<bool> closed_{false};
};

}  // namespace QuarnCore::Game3D::Host
