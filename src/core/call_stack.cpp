#include "core/call_stack.h"

#include <backtrace.h>
#include <execinfo.h>

#include <algorithm>
#include <mutex>

#include "core/text/text_utils.h"
#include "core/type_names.h"

namespace QuarnCore {
namespace {

constexpr size_t kLongestName = 160;  // templates have names of several pages

void IgnoreLookupError(void*, const char*, int) {}

std::string FunctionName(const char* symbol) {
  if (!symbol) return {};
  std::string name = Demangled(symbol);
  if (name.size() > kLongestName) name.replace(kLongestName, name.npos, "...");
  return name;
}

CallStack::Frame FrameAt(backtrace_state* symbols, uintptr_t address) {
  CallStack::Frame frame;
  const auto takeName = [](void* data, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
    static_cast<CallStack::Frame*>(data)->function = FunctionName(symbol);
  };
  // Called for each inlined function, innermost first: the last place lies in the function that has the symbol.
  const auto takePlace = [](void* data, uintptr_t, const char* file, int line, const char*) {
    auto& named = *static_cast<CallStack::Frame*>(data);
    named.file = file ? file : "";
    named.line = line;
    return 0;
  };
  backtrace_syminfo(symbols, address, takeName, IgnoreLookupError, &frame);
  backtrace_pcinfo(symbols, address, takePlace, IgnoreLookupError, &frame);
  return frame;
}

}  // namespace

std::string CallStack::Frame::ToString() const {
  if (file.empty()) return function;
  return function + " (" + file.substr(file.rfind('/') + 1) + ":" + std::to_string(line) + ")";
}

[[gnu::noinline]] CallStack CallStack::Take(int depth) {
  constexpr int kMostOwnFrames = 2;  // this one, and the one that a sanitizer wraps around `backtrace`
  CallStack stack;
  auto& returns = stack.returns_;
  returns.resize(depth + kMostOwnFrames);
  returns.resize(backtrace(returns.data(), depth + kMostOwnFrames));
  returns.erase(returns.begin(), std::ranges::find(returns, __builtin_return_address(0)));
  if (std::ssize(returns) > depth) returns.resize(depth);
  return stack;
}

std::vector<CallStack::Frame> CallStack::Frames() const {
  static std::mutex lookups;
  const std::lock_guard lock(lookups);
  static backtrace_state* const symbols = backtrace_create_state(nullptr, 0, IgnoreLookupError, nullptr);
  std::vector<Frame> frames;
  // A return address lies behind its call, which may be the last instruction of a function.
  for (void* address : returns_) frames.push_back(FrameAt(symbols, reinterpret_cast<uintptr_t>(address) - 1));
  return frames;
}

std::string CUtils::GetStackInfo() {
  std::string text;
  int count = 0;
  for (const CallStack::Frame& frame : CallStack::Take(CallStack::kWhole).Frames()) {
    if (count) text += '\n';
    text += std::to_string(count++) + '\t' + frame.file + ':' + std::to_string(frame.line);
  }
  return text;
}

}  // namespace QuarnCore
