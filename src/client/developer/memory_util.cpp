/*
 * Builds a text report of memory use from three sources: the engine's own counts, the kernel's
 * status of the process, and the Lua state. Byte figures pass through `ByteToString`, which picks
 * the unit. The second group of functions frees memory and reaches the batching setting. Lua
 * failures are turned into text or a log entry, except in `GetLuaMemory`, which lets them through
 * to its caller.
 */
#include "client/developer/memory_util.h"

#include <cmath>
#include <fstream>

#include "client/scripting/lua_mgr.h"
#include "core/numbers/numbers.h"
#include "core/text/number_text.h"
#include "core/text/text_utils.h"
#include "engine/assets/packaged_resources.h"
#include "engine/assets/sound_clip.h"
#include "engine/assets/texture.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "engine/view/screen.h"
#include "reflection/access/conversions.h"

namespace QuarnCore::Client::DebugTool {
namespace {

struct AssetLine {
  const char* label;
  const Type& (*kind)();  // none for what the headless engine never holds
};

// The lines overlap and do not add up to a total: "Object:" counts by the base class of the kinds
// below it, and both texture lines ask for the same type.
constexpr AssetLine kAssetLines[] = {
    {"Object:", &TypeOf<Engine::Asset>},
    {"Texture:", &TypeOf<Engine::Texture>},
    {"----Texture2D:", &TypeOf<Engine::Texture>},
    {"----RenderTexture:", nullptr},
    {"Mesh:", nullptr},
    {"AnimationClip:", nullptr},
    {"Shader:", nullptr},
    {"TextAsset:", &TypeOf<Engine::TextFile>},
    {"ParticleSystem:", nullptr},
    {"AudioClip:", &TypeOf<Engine::SoundClip>},
};

// The kernel's figures hold whichever allocator is linked.
int64_t ProcessStatusBytes(std::string_view label) {
  std::ifstream status("/proc/self/status");
  std::string word;
  // The condition does the work, reading word by word up to the label, after which the number is
  // next. If the label is absent, the stream has failed by then and the result stays 0.
  while (status >> word && word != label) {
  }
  int64_t kilobytes = 0;
  status >> kilobytes;
  return kilobytes * CUtils::BYTES_1K;
}

std::string UsedOf(int64_t used, int64_t reserved) {
  return MemoryUtil::ByteToString(used) + "/" + MemoryUtil::ByteToString(reserved);
}

std::string LuaMemoryLine() {
  // A failing script call becomes the text of this line, so the rest of the report still appears.
  try {
    return "Lua: " + MemoryUtil::ByteToString(MemoryUtil::GetLuaMemory());
  } catch (const std::exception& error) {
    return "Lua:" + std::string(error.what());
  }
}

}  // namespace

std::string MemoryUtil::GetMemoryString() {
  std::string text = "Total(HollenApi):" + UsedOf(Engine::Device::UsedBytes(), Engine::Device::ReservedBytes()) + "\n";
  text += "Total(DeviceApi): Not Implement\n\n";
  // RssAnon is the private memory actually resident, VmData the size of the mapped data area, so
  // the first stands for used and the second for reserved.
  text += "Heap:" + UsedOf(ProcessStatusBytes("RssAnon:"), ProcessStatusBytes("VmData:")) + "\n\n";
  text += LuaMemoryLine() + "\n\n";
  for (const auto& [label, kind] : kAssetLines) text += label + ByteToString(kind ? GetMemoryByType(kind()) : 0) + "\n";
  return text;
}

std::string MemoryUtil::ByteToString(int64_t value) {
  const auto bytes = static_cast<float>(value);
  // Scaling by `steps` before rounding sets the decimals: 100 keeps two, 1000 keeps three. For
  // 1.256 units, 125.6 rounds to 126 and gives 1.26.
  const auto in = [bytes](int32_t unit, double steps) {
    return ToExactText(std::nearbyint(double{bytes} / unit * steps) / steps);
  };
  // The comparison is strict, so exactly one gigabyte is still written in megabytes. Half a
  // kilobyte reads "0.5kb", as there is no smaller unit.
  if (bytes > static_cast<float>(CUtils::BYTES_1G)) return in(CUtils::BYTES_1G, 100) + "GB";
  if (bytes > static_cast<float>(CUtils::BYTES_1M)) return in(CUtils::BYTES_1M, 100) + "MB";
  return in(CUtils::BYTES_1K, 1000) + "kb";
}

int64_t MemoryUtil::GetMemoryByType(const Type& type) {
  return Engine::Asset::LoadedBytes(type);
}

int64_t MemoryUtil::GetLuaMemory() {
  const Any kilobytes = LuaMgr::Instance().CallFunction("collectgarbage", {"count"});
  // Lua counts in kilobytes with a fraction, so the product is cut to whole bytes only after
  // multiplying.
  return TruncateToLong(CUtils::ConvertTo(kilobytes, TypeOf<double>()).As<double>() * CUtils::BYTES_1K);
}

void ProfilerUtil::AllGC() {
  HollenGC();
  LuaGC();
}

void ProfilerUtil::HollenGC() {
  Engine::PackagedResources::UnloadUnused();
}

void ProfilerUtil::LuaGC() {
  // The error stops here, so a caller of `AllGC` does not have to handle script failures.
  try {
    LuaMgr::Instance().CallFunction("collectgarbage", {"collect"});
  } catch (const std::exception& error) {
    Engine::EngineLog::Error("LuaGC Error e=" + std::string(error.what()));
  }
}

bool ProfilerUtil::DynamicBatching() {
  return Engine::Screen::Settings().Batching;
}

void ProfilerUtil::SetDynamicBatching(bool on) {
  Engine::Screen::Settings().Batching = on;
}

}  // namespace QuarnCore::Client::DebugTool
