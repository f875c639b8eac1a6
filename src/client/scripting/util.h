#pragma once

#include <string>
#include <vector>

#include "core/collections/array_list.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace QuarnCore::Engine {
class CanvasRect;
}

namespace QuarnCore::Client {

// Small chores of the client's own code. Main thread only.
struct Util {
  using Vorn = Ref<Engine::SceneObject>;
  using Place = Ref<Engine::Transform>;

  // 32 lower-case hexadecimal digits.
  static std::string md5(std::string_view source);
  static std::string md5file(const std::string& file);

  // The script function "module.func". An error is logged and gives none, as does a missing function.
  static Any CallMethod(const std::string& module, const std::string& func, const std::vector<Any>& args = {});

  // ---- Conversions: texts are parsed, halves go to the even neighbour, and none is 0 ----

  static int32_t Int(const Any& o);
  static int64_t Long(const Any& o);
  // With two decimals.
  static float Float(const Any& o);
  // What follows the last "_".
  static std::string Uid(const std::string& uid) { return uid.substr(uid.rfind('_') + 1); }
  // Every byte outside ASCII as "%E4".
  static std::string String2UTF8(std::string_view str);
  static std::string Obj2String(const std::vector<Any>& msg);

  // ---- Ids ----

  // Milliseconds since 1970, and up to 9999 more.
  static int64_t GetRandomTimeStamp();
  // From `min` up to but not `max`, and not in the list. An ArgumentError when the list leaves none.
  static int32_t RandomId(int32_t min, int32_t max, const Ref<ArrayList<int32_t>>& ariseList);
  static int32_t GetChannelId() { return 0; }
  static std::string GetDeviceId();

  // ---- Scene objects ----

  // By a path below the object, or below its parent; none when there is none.
  static Vorn Child(const Place& go, std::string_view subnode);
  static Vorn Child(const Vorn& go, std::string_view subnode) { return Child(go->GetTransform(), subnode); }
  static Vorn Peer(const Place& go, std::string_view subnode) { return Child(go->Parent(), subnode); }
  static Vorn Peer(const Vorn& go, std::string_view subnode) { return Peer(go->GetTransform(), subnode); }

  static Vorn NewVorn(const Vorn& root, const std::string& name);
  // Keeps the local values, or with `need_init` resets them and takes the root's layer. Both objects must exist.
  static void SetParent(const Vorn& root, const Vorn& go, bool need_init);
  static void SetLayerRecursively(const Vorn& go, int32_t layer);
  static void FullFitRect(const Ref<Engine::CanvasRect>& rect);

  // On the object itself, or on the nearest ancestor that has one.
  template <class T>
  static Ref<T> FindInParents(const Vorn& go) {
    for (Place place = go ? go->GetTransform() : nullptr; place; place = place->Parent()) {
      if (Ref<T> found = place->Owner()->template Get<T>()) return found;
    }
    return nullptr;
  }
};

}  // namespace QuarnCore::Client
