/*
 * Answers questions about packaged files by calling static methods of a Java class over the
 * bridge. Both queries get the class name from one helper, which initialises the Java side on
 * first use.
 */
#include "engine/platform/www_helper.h"

#include <mutex>

#include "engine/frame/per_engine.h"
#include "engine/platform/bridge.h"
#include "reflection/type.h"

namespace QuarnCore::Hollen3D_Android {
namespace {

using Engine::Bridge;

struct JavaHelper {
  std::mutex lock;  // held through "init", so that no other thread reads before it
  bool initialised = false;
};

}  // namespace

const char* WWWHelper::helper() {
  constexpr const char* kClass = "com.corvata.WWWHelper";
  JavaHelper& state = Engine::PerEngine<JavaHelper>();
  const std::lock_guard guard(state.lock);
  // The flag goes up before the call, so an init that throws leaves it set and isn't repeated.
  if (!std::exchange(state.initialised, true)) Bridge::CallStatic(kClass, "init", {Bridge::CurrentActivity()});
  return kClass;
}

bool WWWHelper::isFileExists(const std::string& path) {
  return Bridge::CallStatic(helper(), "isFileExists", {path}).As<bool>();
}

Ref<Array<uint8_t>> WWWHelper::getJavaData(const std::string& path) {
  return Bridge::CallStatic(helper(), "getBytes", {path}).As<Ref<Array<uint8_t>>>();
}

}  // namespace QuarnCore::Hollen3D_Android
