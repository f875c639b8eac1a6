#include "net/connector/dovrant_client.h"

#include "core/log/logger.h"
#include "core/text/text_arg.h"
#include "net/messages/message_code_manager.h"

namespace Tabrine::Client::Core {

using namespace QuarnCore;

const std::string DovrantClient::accountID = "player";

DovrantClient::DovrantClient(Ref<IO::IExternalizableFactory> codec)
    : log(Log::LoggerFactory::GetLogger("DovrantClient")), timer_tasks(object_pool_), connector_(std::move(codec)) {
  const Protocol::MessageCodeManager becomes_the_one_in_force(*NetCodec());
  connector_.NetHandleBodyImmediately.Subscribe([](const Ref<IO::ISerializable>& body) {
    if (auto* response = dynamic_cast<Protocol::Response*>(body.get())) response->EndRead();
  });
  connector_.NetError.Subscribe(
      [this](const std::exception_ptr& error) { QueueTask([this, error] { DoError(error); }); });
}

Ref<TimeTaskMS> DovrantClient::AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) {
  return timer_tasks.AddTimeTask(intervalMS, delayMS, repeat, std::move(handler));
}
Ref<TimeTaskMS> DovrantClient::AddTimeDelayMS(int32_t delayMS, TickHandler handler) {
  return timer_tasks.AddTimeDelayMS(delayMS, std::move(handler));
}
Ref<TimeTaskMS> DovrantClient::AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) {
  return timer_tasks.AddTimePeriodicMS(intervalMS, std::move(handler));
}

void DovrantClient::Update(int32_t intervalMS) {
  const auto guard = [this](const auto& step) {
    try {
      step();
    } catch (...) {
      DoError(std::current_exception());
    }
  };
  tasks.ProcessMessages(guard);
  timer_tasks.Update(intervalMS, guard);
  connector_.Update();
}

void DovrantClient::DoError(const std::exception_ptr& err) {
  log->Error(MessageOf(err), err);
  log->Guarded([&] { OnError(err); });
}

std::string DovrantClient::ToString() const {
  return FormatText("{0} : Connect={1} : Account={2}", "DovrantClient", connector_.IsConnected(), accountID);
}

}  // namespace Tabrine::Client::Core
