#include <string>

#include "core/text/text_utils.h"

#if __has_include(<backtrace.h>)
#include <backtrace.h>
#define QUARN_HAS_BACKTRACE 1
#endif

namespace QuarnCore::CUtils {

std::string GetStackInfo() {
  struct Frames {
    std::string text;
    int count = 0;
  } frames;
#ifdef QUARN_HAS_BACKTRACE
  static backtrace_state* const state = backtrace_create_state(
      nullptr, 1, [](void*, const char*, int) {}, nullptr);
  auto add = [](void* data, uintptr_t, const char* file, int line, const char*) {
    auto& all = *static_cast<Frames*>(data);
    all.text +=
        (all.count ? "\n" : "") + std::to_string(all.count) + '\t' + (file ? file : "") + ':' + std::to_string(line);
    ++all.count;
    return 0;
  };
  backtrace_full(
      state, 0, add, [](void*, const char*, int) {}, &frames);
#endif
  return frames.text;
}

}  // namespace QuarnCore::CUtils
