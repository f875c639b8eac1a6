/*
 * Turns a descriptor into a table of items, registers the package by name, and finds items by URL
 * or name. Textures come later: LoadTextureOf asks the loader and stores the result, while
 * PictureOf only reads what is stored, so it has to come second. UnloadTextures empties the stored
 * textures but keeps their file names, from which ReloadTextures works. Remove also takes the
 * loader away, which ends all loading for that package.
 */
#include "engine/ui/packages/package.h"

#include "engine/assets/texture.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/ui/packages/descriptor.h"
#include "engine/ui/packages/language.h"

namespace QuarnCore::Engine::Ui {
namespace {

struct LoadedPackages {
  HashMap<std::string, Ref<Package>> byName;
  Ref<PackageHooks> hooks = New<PackageHooks>();
};

}  // namespace

Ref<Package> Package::Add(std::string_view descriptor, TextureLoader loader) {
  try {
    const Blueprint plan = ReadDescriptor(descriptor);
    if (plan.Kind != "package") throw FormatError("<" + plan.Kind + "> is no package");
    const auto package = New<Package>();
    package->name_ = ReadName(plan, "name");
    package->loader_ = std::move(loader);
    // The items are read before the package is registered, so a bad or doubled one throws while no
    // lookup can find the package yet.
    for (const Blueprint& part : plan.Parts) package->Take(part, package);
    if (!PerEngine<LoadedPackages>().byName.TryAdd(package->name_, package)) {
      throw FormatError("A package named \"" + package->name_ + "\" is loaded already");
    }
    return package;
  } catch (const FormatError& error) {
    EngineLog::Error("UI package refused: " + error.Message());
    return nullptr;
  }
}

Ref<Package> Package::Find(std::string_view name) {
  return PerEngine<LoadedPackages>().byName.Get(name);
}

Ref<const Item> Package::FindItem(std::string_view url) {
  constexpr std::string_view kScheme = "ui://";
  if (!url.starts_with(kScheme)) return nullptr;
  url.remove_prefix(kScheme.size());
  const size_t slash = url.find('/');
  const Ref<Package> package = slash == url.npos ? nullptr : Find(url.substr(0, slash));
  return package ? package->ItemNamed(url.substr(slash + 1)) : nullptr;
}

void Package::Remove(std::string_view name) {
  const Ref<Package> package = PerEngine<LoadedPackages>().byName.RemoveByKey(name);
  // Whoever still holds the package can't bring its textures back: LoadTexture returns at once
  // without a loader.
  if (!package) return;
  package->loader_ = nullptr;
  package->UnloadTextures();
}

void Package::RemoveAll() {
  // Goes over a copy, since Remove takes entries out of the map itself.
  for (const auto& entry : HashMap(PerEngine<LoadedPackages>().byName)) Remove(entry.Key);
}

PackageHooks& Package::Hooks() {
  return *PerEngine<LoadedPackages>().hooks;
}

Ref<const Item> Package::ItemNamed(std::string_view name) const {
  const Ref<const Item> ofBranch = items_.Get(Language::Current().Branch + "/" + std::string(name));
  return ofBranch ? ofBranch : items_.Get(name);
}

void Package::UnloadTextures() {
  for (const auto& [file, texture] : HashMap(textures_)) {
    // Emptied before the hook is called, and not erased: the key tells ReloadTextures what to
    // load.
    textures_.Put(file, {});
    if ((texture.Pixels || !texture.Path.empty()) && Hooks().OnTextureDropped) {
      Guarded([&, &dropped = texture] { Hooks().OnTextureDropped(dropped.Pixels, dropped.Path); });
    }
  }
}

void Package::ReloadTextures() {
  for (const auto& entry : HashMap(textures_)) LoadTexture(entry.Key);
}

void Package::LoadTextureOf(const Item& item) {
  if (item.What == Item::Kind::Picture) LoadTexture(std::string(item.Plan.Setting("texture")));
}

Cutout Package::PictureOf(const Item& item) const {
  Cutout picture = Cutout::Of(textures_.Get(item.Plan.Setting("texture")).Pixels);
  const std::string_view area = item.Plan.Setting("area");
  if (picture.Source && !area.empty()) picture.Area = ReadArea(area);
  return picture;
}

void Package::Take(const Blueprint& part, const Ref<Package>& self) {
  if (part.Kind == "needs") return needs_.push_back(ReadName(part, "package"));
  Item item = ReadItem(part, name_);
  item.Owner = self;
  item.Hooks = PerEngine<LoadedPackages>().hooks;
  const std::string branch(part.Setting("branch"));
  // Item "title" of branch "de" is kept as "de/title", the key that ItemNamed tries first. It can
  // stand beside a plain "title".
  const std::string key = branch.empty() ? item.Name : branch + "/" + item.Name;
  if (!items_.TryAdd(key, New<Item>(std::move(item)))) throw FormatError("Two items are named \"" + key + "\"");
}

void Package::LoadTexture(const std::string& file) {
  if (!loader_ || Alive(textures_.Get(file).Pixels)) return;
  // Without a dot rfind gives npos, which min turns into the length: the whole file name is the
  // name, and the extension is empty.
  const size_t dot = std::min(file.rfind('.'), file.size());
  LoadedTexture loaded;
  Guarded([&] { loaded = loader_(name_, file.substr(0, dot), file.substr(dot)); });
  textures_.Put(file, std::move(loaded));
}

}  // namespace QuarnCore::Engine::Ui
