#include <backtrace.h>

#include <string>

#include "core/text/text_utils.h"

namespace QuarnCore::CUtils {

std::string GetStackInfo() {
  constexpr auto ignore = [](void*, const char*, int) {};
  static backtrace_state* const state = backtrace_create_state(nullptr, 1, ignore, nullptr);
  struct Frames {
    std::string text;
    int count = 0;
  } frames;
  auto add = [](void* data, uintptr_t, const char* file, int line, const char*) {
    auto& all = *static_cast<Frames*>(data);
    all.text +=
        (all.count ? "\n" : "") + std::to_string(all.count) + '\t' + (file ? file : "") + ':' + std::to_string(line);
    ++all.count;
    return 0;
  };
  backtrace_full(state, 0, add, ignore, &frames);
  return frames.text;
}

}  // namespace QuarnCore::CUtils
