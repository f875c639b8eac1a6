/*
 * Unrelated helpers for hashing, script calls, conversions, ids and scene objects. They keep no
 * state of their own except one random generator per engine, which the timestamp and the id
 * functions share, so each call of one moves the sequence on for the other.
 */
#include "client/scripting/util.h"

#include <cmath>
#include <set>

#include "client/adapter/objects/hollen_extension.h"
#include "client/scripting/lua_mgr.h"
#include "core/errors.h"
#include "core/numbers/random.h"
#include "core/text/md5.h"
#include "core/text/utf16.h"
#include "core/time/clock.h"
#include "core/time/date_time.h"
#include "engine/canvas/canvas.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "reflection/access/conversions.h"

namespace QuarnCore::Client {
namespace {

// The local struct gives the generator a type of its own, by which `PerEngine` tells it from other
// objects.
IRandom& IdRandom() {
  struct Source {
    PseudoRandom random;
  };
  return Engine::PerEngine<Source>().random;
}

template <class Number>
Number ToNumber(const Any& value) {
  return value ? CUtils::ConvertTo(value, TypeOf<Number>()).template As<Number>() : 0;
}

}  // namespace

std::string Util::md5(std::string_view source) {
  return CMD5::CalculateMD5(source);
}

// Whatever goes wrong reaches the caller as one Exception that carries the original message.
std::string Util::md5file(const std::string& file) {
  try {
    return CMD5::OfFile(file);
  } catch (const std::exception& error) {
    throw Exception(std::string("md5file() fail, error:") + error.what());
  }
}

Any Util::CallMethod(const std::string& module, const std::string& func, const std::vector<Any>& args) {
  try {
    return LuaMgr::Instance().CallFunction(module + "." + func, args);
  } catch (const std::exception& error) {
    Engine::EngineLog::Error(module + "." + func + ": " + error.what());
    return {};
  }
}

int32_t Util::Int(const Any& o) {
  return ToNumber<int32_t>(o);
}

int64_t Util::Long(const Any& o) {
  return ToNumber<int64_t>(o);
}

// Works in double and rounds to the nearest hundredth, ties to even: 0.125 becomes 12.5, then 12,
// then 0.12, while 0.375 gives 0.38.
float Util::Float(const Any& o) {
  return static_cast<float>(std::nearbyint(double{ToNumber<float>(o)} * 100) / 100);
}

std::string Util::String2UTF8(std::string_view str) {
  std::string escaped;
  // Repaired first, so the bytes escaped here are those of well-formed text: "é" becomes "%C3%A9".
  for (const char letter : Utf16::Repair(str)) {
    const auto byte = static_cast<uint8_t>(letter);
    escaped += byte < 0x80 ? std::string(1, letter) : "%" + CUtils::BinToHex({&byte, 1});
  }
  return escaped;
}

std::string Util::Obj2String(const std::vector<Any>& msg) {
  std::string text;
  // Recognises the first element by its address, not its value, so a later equal one still gets
  // its separator.
  for (const Any& element : msg) text += (&element == msg.data() ? "" : "  |  ") + element.ToString();
  return text;
}

int64_t Util::GetRandomTimeStamp() {
  const TimeSpan sinceEpoch(DateTime::UtcNow().Ticks() - Clock::UnixEpochTicks);
  return std::llrint(sinceEpoch.TotalMilliseconds()) + IdRandom().Next(10000);
}

int32_t Util::RandomId(int32_t min, int32_t max, const Ref<ArrayList<int32_t>>& ariseList) {
  int32_t id = IdRandom().Next(min, max);
  if (!ariseList) return id;
  // Counted in 64 bits, as `max - min` can exceed an `int32_t`. It is at least 1, so that with
  // `max` equal to `min` the single id `min` counts.
  const int64_t choices = std::max<int64_t>(int64_t{max} - min, 1);
  std::set<int32_t> taken;
  for (const int32_t arisen : *ariseList) {
    // Only distinct ids inside the range count. From 1 up to 4 there are three choices, and the
    // list 2, 2, 9 takes one of them, which leaves 1 and 3.
    if (arisen >= min && arisen < min + choices) taken.insert(arisen);
  }
  // Without this check the loop below would never end on a full range.
  if (std::ssize(taken) == choices) throw ArgumentError("Every id of the range is taken");
  while (taken.contains(id)) id = IdRandom().Next(min, max);
  return id;
}

std::string Util::GetDeviceId() {
  return Engine::Device::UniqueId();
}

Util::Vorn Util::Child(const Place& go, std::string_view subnode) {
  const Place found = go->Find(subnode);
  return found ? found->Owner() : nullptr;
}

// When the root no longer exists, `SetParent` does nothing and the new object stays without a
// parent.
Util::Vorn Util::NewVorn(const Vorn& root, const std::string& name) {
  const Vorn go = Engine::SceneObject::Create(name.empty() ? "New Object" : name);
  SetParent(root, go, true);
  return go;
}

void Util::SetParent(const Vorn& root, const Vorn& go, bool need_init) {
  if (!Alive(root) || !Alive(go)) return;
  const Place place = go->GetTransform();
  // Parent first: the local values set below are relative to it.
  place->SetParent(root->GetTransform(), Engine::Transform::Keep::Local);
  if (!need_init) return;
  place->SetLocalPosition({});
  place->SetLocalRotation(Engine::Quaternion::Identity);
  place->SetLocalScale(Engine::Vector3::One);
  // Only the object itself changes its layer; for its children there is `SetLayerRecursively`.
  go->SetLayer(root->Layer());
}

void Util::SetLayerRecursively(const Vorn& go, int32_t layer) {
  if (Alive(go)) HollenExtension::SetLayerRecursively(go->GetTransform(), layer);
}

void Util::FullFitRect(const Ref<Engine::CanvasRect>& rect) {
  rect->FillParent();
}

}  // namespace QuarnCore::Client
