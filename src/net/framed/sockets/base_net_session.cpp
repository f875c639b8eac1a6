/*
 * Gives framed sessions their common bookkeeping and notifications, where the listener hears first
 * and the event follows. They differ in what an exception from a handler does: opened and sent let
 * it out to the caller, received turns it into an error notification, and closed and error only
 * log it. Adopt records address and codec for a new connection, and Account builds the exception
 * that is reported.
 */
#include "net/framed/sockets/base_net_session.h"

#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"

namespace QuarnCore::Net::Sockets {

std::string BaseNetSession::ToString() const {
  // Drops the low 4 bits and keeps 31, so the number is not negative: address 0x1230 gives 0x123,
  // which is 291.
  const auto hash = static_cast<int32_t>(reinterpret_cast<uintptr_t>(this) >> 4 & INT32_MAX);
  return "Session[" + URL() + "](" + std::to_string(hash) + ")";
}

BaseNetSession::HostAndPort BaseNetSession::Adopt(const std::string& url, Ref<Protocol::INetPackageCodec> codec) {
  // Stored before the address is checked, so that an error report, which asks URL(), names the
  // address that failed.
  mURL.SetValue(url);
  mCodec.SetValue(std::move(codec));
  const std::vector<std::string_view> pieces = CUtils::Split(url, ':');
  if (pieces.size() < 2) throw FormatError("The address has no port");
  return {std::string(pieces[0]), ParseNumber<uint16_t>(pieces[1])};
}

void BaseNetSession::NotifyOpened(INetSessionListener& listener) {
  listener.sessionOpened(*this);
  OnSessionOpened(*this);
}

void BaseNetSession::NotifyClosed(INetSessionListener& listener) {
  // Guarded separately, so a listener that throws does not keep the event from being raised.
  log->Guarded([&] { listener.sessionClosed(*this); });
  log->Guarded([&] { OnSessionClosed(*this); });
}

void BaseNetSession::NotifyReceived(INetSessionListener& listener, const Ref<Object>& data) {
  ++mRecvPacks;
  // One guard covers both: when the listener throws, the event is not raised for this message.
  const std::exception_ptr error = log->Guarded([&] {
    listener.messageReceived(*this, data);
    OnMessageReceived(*this, data);
  });
  if (error) NotifyError(listener, error);
}

void BaseNetSession::NotifyError(INetSessionListener& listener, const std::exception_ptr& error) {
  log->Guarded([&] { listener.onError(*this, error); });
  log->Guarded([&] { OnError(*this, error); });
}

void BaseNetSession::NotifySent(INetSessionListener& listener, const Ref<Object>& data) {
  listener.messageSent(*this, data);
  OnMessageSent(*this, data);
}

std::exception_ptr BaseNetSession::Account(std::string_view line_break, std::string_view label,
                                           const std::exception_ptr& error) const {
  std::string inner, stack;
  try {
    std::rethrow_exception(error);
  } catch (const Exception& ours) {
    if (ours.InnerException()) inner = MessageOf(ours.InnerException());
    stack = ours.StackTrace();
  } catch (...) {
    // Others have only a message.
  }
  const std::pair<std::string_view, std::string> pieces[] = {{label, URL()},
                                                             {"[InnerException:]", inner},
                                                             {"[Exception:]", MessageOf(error)},
                                                             {"[Source:]", log->Name()},
                                                             {"[StackTrace:]", stack}};
  std::string text;
  // With a line feed and the label "[Open:]", the text for "host:7000" begins with an empty line
  // and then "[Open:]host:7000". A piece without a value still shows its name.
  for (const auto& [name, value] : pieces) text.append(line_break).append(name).append(value);
  return std::make_exception_ptr(NetException(text, error));
}

}  // namespace QuarnCore::Net::Sockets
