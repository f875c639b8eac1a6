/*
 * Writes a manager's lines to its logger, and decides whether a caught error is logged or raised
 * again. Errors come in through TryFixException, which during a start may wrap them in a
 * FixedException and otherwise passes them to LogException; that one unwraps such an exception and
 * logs the error it holds, followed by its inner ones.
 */
#include "core/call_stack.h"
#include "core/log/exception_ext.h"
#include "gameevent/managers/event_manager.h"

// What a manager logs, and where its errors go.
namespace QuarnCore::GameEvent {
namespace {

// On one line, unlike that of ExceptionExt.
std::string MessageAndStack(const std::exception& error) {
  const auto* own = dynamic_cast<const Exception*>(&error);
  return own ? own->Message() + own->StackTrace() : error.what();
}

std::string FirstCause(const std::exception_ptr& e) {
  std::string message = MessageOf(e);
  try {
    if (e) std::rethrow_exception(e);
  } catch (const std::exception& error) {
    // Each visit overwrites the message, so the last inner error visited gives it; without inner
    // errors it stays that of `e` itself.
    ExceptionExt::EachInner(error, [&](const std::exception& inner) { message = inner.what(); });
  }
  return message;
}

}  // namespace

EventManager::FixedException::FixedException(std::exception_ptr e) : Exception(FirstCause(e), e), E(std::move(e)) {}

std::string EventManager::FormatLog(const std::string& msg) const {
  const DateTime now = DateTime::Now();
  // Hours run from 12 to 11: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 % 12 + 1 = 1.
  const int hourOnDial = (now.Hour() + 11) % 12 + 1;
  return FormatText("{0:D2}:{1:D2}:{2:D2}:{3}{4}{5}", hourOnDial, now.Minute(), now.Second(), now.Millisecond(), *this,
                    msg);
}

void EventManager::Log(const std::string& msg) {
  // Asked first, so that no line is formatted when debug output is off.
  if (logger_->IsDebugEnabled()) logger_->Debug(FormatLog(msg));
}

void EventManager::LogWarn(const std::string& msg) {
  logger_->Warn(FormatLog(msg));
}

void EventManager::LogError(const std::string& msg) {
  logger_->Error(FormatLog(msg));
}

void EventManager::LogStackTrace(const std::string& msg) {
  std::string text = msg;
  for (const CallStack::Frame& frame : CallStack::Take(CallStack::kWhole).Frames())
    text += "\n   at " + frame.ToString();
  LogWarn(text);
}

void EventManager::LogException(const std::exception_ptr& e) {
  if (!e) return;
  try {
    std::rethrow_exception(e);
  } catch (const FixedException& fixed) {
    // Named with its class to bypass virtual dispatch: an override that calls this method is not
    // entered a second time for the same error.
    EventManager::LogException(fixed.E);
  } catch (const std::exception& error) {
    LogError(MessageAndStack(error));
    ExceptionExt::EachInner(
        error, [&](const std::exception& inner) { LogError("InnerException : " + MessageAndStack(inner)); });
  }
}

void EventManager::TryFixException(const std::exception_ptr& e) {
  if (!starting_) return LogException(e);
  try {
    if (e) std::rethrow_exception(e);
  } catch (const FixedException&) {
    // Already wrapped further in, so it is logged and not wrapped twice; returning normally lets
    // Start go on to stop its events.
    return LogException(e);
  } catch (const std::exception&) {
    // wrapped below
  }
  throw FixedException(e);
}

}  // namespace QuarnCore::GameEvent
