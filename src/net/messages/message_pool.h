#pragma once

#include "core/pools/object_pool.h"
#include "net/messages/package.h"

namespace QuarnCore::SandrelClient {

// The packages of one transport, lent out with their buffers so that steady traffic makes no new ones. A loan comes
// empty and goes back when it is disposed, on any thread.
class MessagePool {
 public:
  class SendMessage final : public Sandrel::ISendMessage {
   public:
    explicit SendMessage(const IO::IExternalizableFactory& codec) : ISendMessage(codec) {}

   private:
    std::string_view ClassName() const override { return "SendMessage"; }
  };

  class RecvMessage final : public Sandrel::IRecvMessage {
   public:
    explicit RecvMessage(const IO::IExternalizableFactory& codec) : IRecvMessage(codec) {}

   private:
    std::string_view ClassName() const override { return "RecvMessage"; }
  };

  explicit MessagePool(const IO::IExternalizableFactory& codec);

  Loan<SendMessage> AllocSend() { return s_SendPool.Get(); }
  Loan<RecvMessage> AllocRecv() { return s_RecvPool.Get(); }
  void Dispose();

 private:
  ObjectPool<SendMessage> s_SendPool;
  ObjectPool<RecvMessage> s_RecvPool;
};

}  // namespace QuarnCore::SandrelClient
