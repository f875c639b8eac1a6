#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/pictures/draw_list.h"

namespace QuarnCore::Engine::Ui {

class Package;
struct Item;

// How the owner of the packages learns what is in use. Either may be empty; a failure is logged.
struct PackageHooks {
  // For every change of the item that a widget shows, or that a creation is waiting for. Either item may be null.
  std::function<void(const Item* previous, const Item* next)> OnItemChanged;
  // A package lets go of what its loader had given under that path, be it none.
  std::function<void(const Ref<Texture>& texture, const std::string& path)> OnTextureDropped;
};

// One element of a descriptor.
struct Blueprint {
  std::string Kind;
  std::vector<std::pair<std::string, std::string>> Settings;
  std::vector<Blueprint> Parts;
  int32_t Line = 0;  // in the descriptor, from 1

  // Empty when it has none of that name.
  std::string_view Setting(std::string_view name) const;
};

// One named thing of a package. It stays valid after its package has been removed, but its pictures are gone then.
struct Item {
  enum class Kind { Component, Picture, Font };

  Kind What = Kind::Component;
  std::string Name;
  std::string PackageName;
  Blueprint Plan;
  WeakRef<Package> Owner;
  WeakRef<PackageHooks> Hooks;

  std::string Url() const { return "ui://" + PackageName + "/" + Name; }
};

// The item that something shows. Every change is reported, and so is the end.
class ItemUse {
 public:
  ItemUse() = default;
  explicit ItemUse(Ref<const Item> item) { Set(std::move(item)); }
  ItemUse(ItemUse&& other) noexcept : item_(std::move(other.item_)) {}
  ~ItemUse() { Set(nullptr); }

  // A picture's texture is loaded if need be.
  void Set(Ref<const Item> item);
  const Ref<const Item>& Get() const { return item_; }
  // Empty for none.
  std::string Url() const { return item_ ? item_->Url() : ""; }
  // Nothing for what is no picture, and while its texture is not loaded.
  Cutout Picture() const;

 private:
  Ref<const Item> item_;
};

}  // namespace QuarnCore::Engine::Ui
