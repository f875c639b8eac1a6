#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "engine/ui/packages/item.h"

namespace QuarnCore::Engine::Ui {

struct LoadedTexture {
  Ref<Texture> Pixels;  // none when there is no such texture
  std::string Path;     // comes back with `PackageHooks::OnTextureDropped`
};
// "atlas0.png" is asked for as "atlas0" and ".png".
using TextureLoader =
    std::function<LoadedTexture(const std::string& package, const std::string& name, const std::string& extension)>;

// Components, pictures and fonts that are loaded and removed together (docs/reference/windows.md has the file's form).
// A texture is loaded when the first widget shows a picture of it.
class Package {
 public:
  // ---- The loaded packages ----

  // None, with a line in the log, for a descriptor that can't be read or whose name is taken.
  static Ref<Package> Add(std::string_view descriptor, TextureLoader loader);
  static Ref<Package> Find(std::string_view name);
  // By "ui://package/item"; none when either is not there.
  static Ref<const Item> FindItem(std::string_view url);
  // They drop their textures. Widgets made of them live on, without pictures.
  static void Remove(std::string_view name);
  static void RemoveAll();
  static PackageHooks& Hooks();

  // ---- One package ----

  const std::string& Name() const { return name_; }
  // The packages whose items it uses. They are the caller's to load.
  const std::vector<std::string>& Needs() const { return needs_; }
  // That of the chosen branch if there is one, else the plain one, else none.
  Ref<const Item> ItemNamed(std::string_view name) const;

  // Drops the textures, and loads those again that it had.
  void UnloadTextures();
  void ReloadTextures();

  // ---- For ItemUse ----
  void LoadTextureOf(const Item& item);
  Cutout PictureOf(const Item& item) const;

 private:
  void Take(const Blueprint& part, const Ref<Package>& self);
  void LoadTexture(const std::string& file);

  std::string name_;
  std::vector<std::string> needs_;
  HashMap<std::string, Ref<const Item>> items_;   // by name, and by "branch/name"
  HashMap<std::string, LoadedTexture> textures_;  // by file name; all that were ever asked for
  TextureLoader loader_;
};

}  // namespace QuarnCore::Engine::Ui
