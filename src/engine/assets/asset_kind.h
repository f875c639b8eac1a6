#pragma once

#include <functional>
#include <string_view>

#include "core/function_ref.h"
#include "engine/assets/asset.h"

namespace QuarnCore::Engine {

// What a file becomes when it is loaded. The numbers are stored in bundles.
enum class AssetKind : uint8_t {
  Text = 0,      // TextFile: every extension not named below
  Texture = 1,   // ".png"
  Sound = 2,     // SoundClip: ".ogg"
  Font = 3,      // ".ttf", ".otf", ".ttc"
  Template = 4,  // SceneObject: ".prefab"
  Data = 5,      // a data asset: ".asset"
  Manifest = 6,  // BundleManifest, which only the packer makes
};

AssetKind AssetKindOf(std::string_view fileName);
// Without the last extension of its last segment.
std::string_view WithoutExtension(std::string_view fileName);

// Finds the asset that a template names; none when there is no such asset of that class.
using AssetFinder = std::function<Ref<EngineObject>(const std::string& name, const Type& type)>;

// Whether an asset of that kind can be a `type`.
bool CanBe(AssetKind kind, const Type& type);

// The asset; unless it names itself, it is named after its file without folder and extension. A FormatError for bytes
// that are not of the kind.
Ref<EngineObject> ReadAsset(AssetKind kind, std::string_view fileName, Ref<ByteArray> bytes, const AssetFinder& find);

// The place of one file's asset, which is read when it is asked for, unless somebody still holds it from before.
struct AssetSlot {
  // None when it is no `type`. What `read` raises is logged, as is a template that names itself.
  Ref<EngineObject> Get(std::string_view fileName, const Type& type, FunctionRef<Ref<EngineObject>()> read);

  WeakRef<EngineObject> Loaded;
  bool IsBeingRead = false;
};

}  // namespace QuarnCore::Engine
