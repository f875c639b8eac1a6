/*
 * Carries framed messages over a TCP socket with asynchronous operations that complete on two
 * shared threads. Open puts a Link into mTCP; it resolves the name, tries the addresses in turn,
 * tells of the opening and then runs two chains, one that receives head and body by turns and one
 * that waits for the socket and writes batches. Completions run inside Complete, where an
 * exception leads to Fail, which reports it and closes. Close takes the link out of mTCP, after
 * which a new Open can make another.
 */
#include "net/framed/sockets/net_session_async.h"

#include <array>
#include <thread>

#include "core/threading/task.h"
#include "core/threading/thread_name.h"
#include "net/framed/framing.h"
#include "net/transport/asio.h"
#include "net/transport/ip_util.h"

namespace QuarnCore::Net::Sockets {
namespace {

asio::io_context& CompletionPool() {
  // Never ended: sessions may be open when the process does.
  static asio::io_context& pool = *[] {
    auto* context = new asio::io_context;
    for (int i = 0; i < 2; ++i) {
      // The work guard keeps run from returning while no operation is pending. With two threads, a
      // read and a write of one session may complete at the same time, hence the lock in Link.
      std::thread([context, idle = asio::make_work_guard(*context)] {
        Threading::NameThisThread("NetSessionAsync");
        context->run();
      }).detach();
    }
    return context;
  }();
  return pool;
}

}  // namespace

// One connection. Each `Open` has its own, and its completions know no other, so they leave a reopened session alone.
class NetSessionAsync::Link : public std::enable_shared_from_this<Link> {
 public:
  Link(Ref<NetSessionAsync> session, Ref<INetSessionListener> listener)
      : session_(std::move(session)), listener_(std::move(listener)) {}

  void Connect(const HostAndPort& peer) {
    // Looking the name up blocks, so it leaves the caller's thread. An error here reaches the
    // listener, not the result of Open.
    Threading::RunOnPool([this, self = shared_from_this(), peer] {
      Complete([&] {
        AddressFamily family{};
        Ref<IPHostEntry> entries;
        addresses_ = IPUtil::GetIPAddress(peer.host, peer.port, family, entries);
        ConnectTo(0, static_cast<uint16_t>(peer.port));
      });
    });
  }

  void Send(const Ref<Object>& data) {
    const std::exception_ptr error = session_->log->Guarded([&] {
      const std::lock_guard guard(lock_);
      // Before the connection stands, messages wait unencoded; afterwards they become bytes at
      // once, on the caller's thread, and the lock keeps their frames whole and in order.
      remote_ ? Encode(data) : mSendQueue.push_back(data);
      // While a batch is on its way, its completion picks up the next one. A second chain would
      // swap the buffers under the first.
      if (!writing_) WriteNextBatch();
    });
    if (error) Fail(session_->Account("\n", "[runWrite:]", error));
  }

  // False when it was closed before.
  bool Close() {
    // Only the call that still finds this link there goes on, so the closing is told once and a
    // late call cannot remove a newer link.
    if (!session_->mTCP.CompareAndSet([this](const Ref<Link>& held) { return held.get() == this; }, nullptr))
      return false;
    {
      const std::lock_guard guard(lock_);
      closed_ = true;
      std::span<const uint8_t> next = filling_->buffer.Bytes();
      // The rest of the batch under way must go first, since a new frame after half of another
      // would put the peer out of step. What the socket does not take at once is dropped, and
      // messages that leave here get no messageSent.
      if (remote_ && !Push(left_)) Push(next);
      remote_.reset();
      std::error_code ignored;
      socket_.close(ignored);
    }
    session_->NotifyClosed(*listener_);
    return true;
  }

  std::optional<IPEndPoint> Remote() const {
    const std::lock_guard guard(lock_);
    return remote_;
  }

 private:
  struct SendObject {
    std::vector<Ref<Object>> sending;
    IO::MemoryStream buffer{1024};
  };

  // ---- Connecting ----

  void ConnectTo(size_t index, uint16_t port) {
    const IPEndPoint peer{addresses_.at(index), port};
    const std::lock_guard guard(lock_);
    if (closed_) return;
    // Closes what a failed attempt left open, so that async_connect opens the socket anew for the
    // family of this address.
    socket_.close();
    socket_.async_connect({asio::ip::make_address(peer.Address.ToString()), port},
                          [=, this, self = shared_from_this()](const std::error_code& code) {
                            Complete([&] {
                              if (!code) return Connected(peer);
                              // Only the last failure is reported: of three addresses, those at 0
                              // and 1 lead on to the next and the one at 2 throws.
                              if (index + 1 == addresses_.size()) throw IOError(code.message());
                              ConnectTo(index + 1, port);
                            });
                          });
  }

  void Connected(const IPEndPoint& peer) {
    {
      const std::lock_guard guard(lock_);
      if (closed_) return;
      socket_.set_option(asio::ip::tcp::no_delay(true));
      socket_.non_blocking(true);
      remote_ = peer;
      // Done under the same lock that sets remote_, so no later Send can get ahead of the early
      // messages.
      for (const Ref<Object>& early : std::exchange(mSendQueue, {})) Encode(early);
    }
    session_->NotifyOpened(*listener_);
    // Begun after the notification, so that no message is reported before the opening.
    Receive(head, &Link::HeadReceived);
    WriteNextBatch();
  }

  // ---- Receiving: one operation at a time, for no more than the bytes that are missing ----

  void Receive(std::span<uint8_t> missing, void (Link::*then)()) {
    const std::lock_guard guard(lock_);
    if (closed_) return;
    socket_.async_read_some(asio::buffer(missing.data(), missing.size()),
                            [=, this, self = shared_from_this()](const std::error_code& code, size_t count) {
                              Complete([&] {
                                if (code == asio::error::eof) throw NetException("Receive 0 bytes!");
                                if (code) throw IOError(code.message());
                                session_->mRecvBytes += static_cast<int64_t>(count);
                                // If 3 of the 4 head bytes arrive, the next operation asks for the
                                // last one, and only then does the following step run.
                                count < missing.size() ? Receive(missing.subspan(count), then) : (this->*then)();
                              });
                            });
  }

  void HeadReceived() {
    const int32_t body_length = session_->GetBodyLength(head);
    if (body_length == 0) throw NetException("Receive 0 bytes!");
    Receive(Framing::MakeRoom(body_buffer, body_length), &Link::BodyReceived);
  }

  void BodyReceived() {
    Ref<Object> message;
    // A refused body is skipped and reading goes on, because the whole frame has been consumed.
    // The next head is asked for after the handlers return, which keeps messages in order and the
    // buffer unshared.
    if (session_->doDecode(body_buffer, message)) session_->NotifyReceived(*listener_, message);
    Receive(head, &Link::HeadReceived);
  }

  // ---- Sending: while one batch is on its way, the next one fills ----

  void Encode(const Ref<Object>& message) {
    if (session_->doEncode(filling_->buffer, message)) filling_->sending.push_back(message);
  }

  void WriteNextBatch() {
    const std::lock_guard guard(lock_);
    // Cleared under the lock that Send takes, so the next Send sees that the chain has stopped and
    // starts it again.
    writing_ = filling_->buffer.Length() > 0;
    if (!writing_) return;
    std::swap(filling_, flying_);
    left_ = flying_->buffer.Bytes();
    Write();
  }

  // Waits for the socket to take something, and only then writes. A write under way could not tell a close how far it
  // is.
  void Write() {
    const std::lock_guard guard(lock_);
    if (closed_) return;
    socket_.async_wait(socket_.wait_write, [this, self = shared_from_this()](const std::error_code& code) {
      Complete([&] {
        if (code) throw IOError(code.message());
        if (WriteOn()) BatchWritten();
      });
    });
  }

  // True when the batch is written.
  bool WriteOn() {
    const std::lock_guard guard(lock_);
    if (closed_) return false;
    const std::error_code code = Push(left_);
    // A full socket is no failure: if it took 3000 of 5000 bytes, left_ begins at byte 3000 and
    // Write waits once more.
    if (code && code != asio::error::would_block) throw IOError(code.message());
    if (code) Write();
    return !code;
  }

  // Hands the socket what it takes without blocking.
  std::error_code Push(std::span<const uint8_t>& left) {
    std::error_code code;
    while (!code && !left.empty()) {
      const size_t count = socket_.write_some(asio::buffer(left.data(), left.size()), code);
      session_->mSendBytes += static_cast<int64_t>(count);
      left = left.subspan(count);
    }
    return code;
  }

  void BatchWritten() {
    session_->mSendPacks += std::ssize(flying_->sending);
    // An exception from a handler goes up to Complete and ends the connection.
    for (const Ref<Object>& message : flying_->sending) session_->NotifySent(*listener_, message);
    // Emptied before the next swap makes this the batch to fill, or its frames would go out twice.
    flying_->sending.clear();
    flying_->buffer.SetPosition(0);
    flying_->buffer.SetLength(0);
    WriteNextBatch();
  }

  // ---- Ending ----

  // Runs a completion, unless the link is closed.
  void Complete(FunctionRef<void()> work) {
    if (closed_) return;
    if (const std::exception_ptr error = session_->log->Guarded(work)) {
      Fail(std::make_exception_ptr(NetException("endReceive: " + MessageOf(error), error)));
    }
  }

  void Fail(const std::exception_ptr& error) {
    // When both chains fail together, the first reports and the other returns. Setting the flag
    // also stops further completions before the socket is closed.
    if (closed_.exchange(true)) return;
    session_->NotifyError(*listener_, error);
    Close();
  }

  // Session and link hold each other until Close takes the link out of mTCP; pending operations
  // then keep both alive until they complete.
  const Ref<NetSessionAsync> session_;
  const Ref<INetSessionListener> listener_;
  std::vector<IPAddress> addresses_;
  std::array<uint8_t, Framing::kHeadSize> head{};
  IO::MemoryStream body_buffer{1024};
  std::atomic<bool> closed_{false};

  // Recursive, because Send holds it while WriteNextBatch and Write take it again.
  mutable std::recursive_mutex lock_;  // over what follows; never held while the listener is told
  asio::ip::tcp::socket socket_{CompletionPool()};
  std::optional<IPEndPoint> remote_;
  std::vector<Ref<Object>> mSendQueue;  // until the connect has ended
  SendObject batches_[2];
  SendObject* filling_ = &batches_[0];
  SendObject* flying_ = &batches_[1];  // the chain of write completions has it to itself
  std::span<const uint8_t> left_;      // of its bytes
  bool writing_ = true;                // also until the listener has heard of the opening
};

bool NetSessionAsync::Open(const std::string& url, Ref<Protocol::INetPackageCodec> codec,
                           Ref<INetSessionListener> listener) {
  RequireArgument(listener, "listener");
  bool held = false;
  const std::exception_ptr error = log->Guarded([&] {
    HostAndPort peer{};
    const Ref<Link> link = mTCP.GetOrCreate(held, [&] {
      // Runs only when there is no link yet, so an Open on a session in use leaves its address and
      // codec as they are and gives false.
      peer = Adopt(url, std::move(codec));
      return New<Link>(StaticCast<NetSessionAsync>(shared_from_this()), listener);
    });
    if (!held) link->Connect(peer);
  });
  if (error) NotifyError(*listener, Account("\n", "[Open:]", error));
  return !error && !held;
}

bool NetSessionAsync::Close() {
  const Ref<Link> link = mTCP.Value();
  return link && link->Close();
}

void NetSessionAsync::Send(const Ref<Object>& data) {
  if (const Ref<Link> link = mTCP.Value()) link->Send(data);
}

std::optional<IPEndPoint> NetSessionAsync::RemoteAddress() const {
  const Ref<Link> link = mTCP.Value();
  return link ? link->Remote() : std::nullopt;
}

int32_t NetSessionAsync::GetBodyLength(std::span<const uint8_t, 4> buffer) {
  // The bytes 0x10, 0x01, 0, 0 give 0x110, which is 272. A last byte of 0x80 or more makes the
  // length negative, and MakeRoom refuses it.
  return static_cast<int32_t>(buffer[0] | buffer[1] << 8 | buffer[2] << 16 | uint32_t{buffer[3]} << 24);
}

bool NetSessionAsync::doEncode(IO::Stream& output, const Ref<Object>& send_msg) {
  return Framing::Append(*Codec(), output, send_msg);
}

bool NetSessionAsync::doDecode(IO::Stream& input, Ref<Object>& msg) {
  return Framing::Decode(*Codec(), input, msg);
}

}  // namespace QuarnCore::Net::Sockets
