/*
 * Decides by extension what a file becomes, turns its bytes into that asset, and keeps one slot
 * per file so that users share what is loaded. AssetSlot::Get calls the reader it is given only if
 * no living asset is at hand. Templates and data assets name further assets, so a Get may run
 * inside the read of another; the state of such a chain is kept per thread until the outermost Get
 * ends.
 */
#include "engine/assets/asset_kind.h"

#include <map>

#include "core/nesting.h"
#include "core/text/text_utils.h"
#include "engine/assets/object_template.h"
#include "engine/assets/sound_clip.h"
#include "engine/assets/texture.h"
#include "engine/bundles/bundle_manifest.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {
namespace {

Ref<EngineObject> ReadTexture(const ByteArray& png) {
  auto texture = New<Texture>(1, 1);
  if (!texture->LoadPng(AsSpan(png))) throw FormatError("No PNG picture");
  return texture;
}

Ref<EngineObject> ReadUnnamed(AssetKind kind, Ref<ByteArray> bytes, const AssetFinder& find) {
  switch (kind) {
    case AssetKind::Texture:
      return ReadTexture(*bytes);
    case AssetKind::Sound:
      return New<SoundClip>(std::move(bytes));
    case AssetKind::Font:
      return New<Font>(std::move(bytes));
    case AssetKind::Template:
      return ReadObjectTemplate(AsText(*bytes), find);
    case AssetKind::Data:
      return ReadDataAsset(AsText(*bytes), find);
    case AssetKind::Manifest:
      return New<BundleManifest>(AsText(*bytes));
    default:
      return New<TextFile>(std::move(bytes));
  }
}

// One load, with all the assets that it names in turn. A bundle chooses how long that chain is, and how often it names
// one asset, which must not be read each time.
struct LoadUnderWay {
  static constexpr int32_t kLongestChain = 32;

  int32_t depth = 0;
  std::map<const AssetSlot*, Ref<EngineObject>> read;  // none for a damaged one
};
thread_local LoadUnderWay loadUnderWay;

}  // namespace

// The last dot counts only if no slash follows it: "ui/icon.big.png" gives "ui/icon.big", but
// "v1.2/readme" stays whole.
std::string_view WithoutExtension(std::string_view fileName) {
  const size_t last = fileName.find_last_of("./");
  return last != std::string_view::npos && fileName[last] == '.' ? fileName.substr(0, last) : fileName;
}

AssetKind AssetKindOf(std::string_view fileName) {
  static constexpr std::pair<std::string_view, AssetKind> kKinds[] = {
      {".png", AssetKind::Texture}, {".ogg", AssetKind::Sound},       {".ttf", AssetKind::Font},
      {".otf", AssetKind::Font},    {".prefab", AssetKind::Template}, {".ttc", AssetKind::Font},
      {".asset", AssetKind::Data},
  };
  // The rest after the stem, with its dot: ".PNG" for "hero.PNG". It is empty without an
  // extension, which matches no entry and gives Text.
  const std::string_view extension = fileName.substr(WithoutExtension(fileName).size());
  for (const auto& [known, kind] : kKinds) {
    if (CUtils::StringEqualsIgnoreCase(extension, known)) return kind;
  }
  return AssetKind::Text;
}

bool CanBe(AssetKind kind, const Type& type) {
  // Indexed by the number of the kind, so the order must follow AssetKind.
  static constexpr const Type& (*kClasses[])() = {&TypeOf<TextFile>,      &TypeOf<Texture>,     &TypeOf<SoundClip>,
                                                  &TypeOf<Font>,          &TypeOf<SceneObject>, &TypeOf<Asset>,
                                                  &TypeOf<BundleManifest>};
  // The class of a data asset is known only from its content, so every class derived from Asset is
  // possible here.
  if (kind == AssetKind::Data && TypeOf<Asset>().Accepts(type)) return true;
  return type.Accepts(kClasses[static_cast<size_t>(kind)]());
}

Ref<EngineObject> ReadAsset(AssetKind kind, std::string_view fileName, Ref<ByteArray> bytes, const AssetFinder& find) {
  Ref<EngineObject> asset = ReadUnnamed(kind, std::move(bytes), find);
  // Without a slash, rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
  if (asset->Name().empty()) asset->SetName(std::string(WithoutExtension(fileName.substr(fileName.rfind('/') + 1))));
  return asset;
}

Ref<EngineObject> AssetSlot::Get(std::string_view fileName, const Type& type, FunctionRef<Ref<EngineObject>()> read) {
  if (IsBeingRead) {
    EngineLog::Error("An asset names itself : " + std::string(fileName));
    return nullptr;
  }
  Ref<EngineObject> asset = Loaded.lock();
  // An asset that failed earlier in this chain has an entry without an object, and is not read
  // again.
  if (!Alive(asset) && !loadUnderWay.read.contains(this)) {
    IsBeingRead = true;
    try {
      const NestingLevel<FormatError> level(loadUnderWay.depth, LoadUnderWay::kLongestChain);
      asset = read();
    } catch (const std::exception& error) {
      asset = nullptr;
      EngineLog::Error("Cannot load " + std::string(fileName) + " : " + error.what());
    }
    IsBeingRead = false;
    // The slot holds the asset weakly; the strong reference in the map keeps it alive until the
    // chain ends.
    Loaded = loadUnderWay.read[this] = asset;
    // The level is left by now, also after an error, so the depth is 0 only for the outermost
    // load.
    if (loadUnderWay.depth == 0) loadUnderWay.read.clear();
  }
  return asset && type.Accepts(asset->RuntimeType()) ? asset : nullptr;
}

}  // namespace QuarnCore::Engine
