/*
 * Runs one asio context on a thread of its own, which the work guard keeps waiting until End()
 * drops it and joins.
 */
#include "net/transport/network_thread.h"

#include "core/log/exception_ext.h"
#include "net/transport/asio.h"

namespace QuarnCore::SandrelClient {

// Keeps the thread waiting while no socket is open.
struct NetworkThread::Work {
  asio::executor_work_guard<asio::io_context::executor_type> guard;
};

NetworkThread::NetworkThread()
    : context_(std::make_unique<asio::io_context>(1)), work_(new Work{asio::make_work_guard(*context_)}) {
  thread_ = std::thread([this] {
    for (;;) {
      try {
        context_->run();
        return;
      } catch (...) {
        // An exception from a handler leaves run() without stopping the context, so the loop
        // enters it again and later handlers still run.
        ExceptionExt::PrintStackTrace(std::current_exception(), "Network thread : ");
      }
    }
  });
}

NetworkThread::~NetworkThread() {
  End();
}

void NetworkThread::End() {
  if (!thread_.joinable() || thread_.get_id() == std::this_thread::get_id()) return;
  work_.reset();
  thread_.join();
}

}  // namespace QuarnCore::SandrelClient
