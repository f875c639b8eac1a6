#include "net/framed/sockets/threaded_link.h"

#include "core/threading/thread_name.h"

namespace QuarnCore::Net {

ThreadedLink::~ThreadedLink() {
  for (Worker* worker : {&reader_, &writer_}) {
    if (worker->thread.joinable()) worker->thread.detach();  // it has let go of this link, and only has to return
  }
}

void ThreadedLink::Start(Loop read, Loop write) {
  const std::lock_guard guard(lock_);
  Run(reader_, "SessionRead", std::move(read));
  Run(writer_, "SessionWrite", std::move(write));
}

void ThreadedLink::Run(Worker& worker, const char* name, Loop loop) {
  worker.thread = std::thread([this, self = shared_from_this(), &worker, name, loop = std::move(loop)] {
    Threading::NameThisThread(name);
    loop(*this);
    client.Close();
    const std::lock_guard guard(lock_);
    worker.ended = true;
    changed_.notify_all();
  });
}

void ThreadedLink::Enqueue(Ref<Object> message) {
  const std::lock_guard guard(lock_);
  mSendQueue.push_back(std::move(message));
  changed_.notify_all();
}

ThreadedLink::Messages ThreadedLink::TakeUnsent() {
  const std::lock_guard guard(lock_);
  return std::exchange(mSendQueue, {});
}

bool ThreadedLink::Next(Ref<Object>& message) {
  message = nullptr;
  std::unique_lock guard(lock_);
  const auto over = [this] { return reader_.ended || closed_by_owner_; };
  changed_.wait(guard, [&] { return over() || (!mSendQueue.empty() && client.Connected()); });
  if (over()) return false;
  message = std::move(mSendQueue.front());
  mSendQueue.pop_front();
  return true;
}

void ThreadedLink::Close() {
  closed_by_owner_ = true;
  client.Close();
  Await(reader_);
  Await(writer_);
}

void ThreadedLink::Await(Worker& worker) {
  std::unique_lock guard(lock_);
  changed_.notify_all();
  if (!worker.thread.joinable() || worker.thread.get_id() == std::this_thread::get_id()) return;
  if (!changed_.wait_for(guard, std::chrono::seconds(1), [&] { return worker.ended; })) return;
  guard.unlock();
  worker.thread.join();
}

}  // namespace QuarnCore::Net
