/*
 * Looks up settings by name, where the first match wins, and reports and loads the item that
 * something shows.
 */
#include "engine/ui/packages/item.h"

#include "engine/log/engine_log.h"
#include "engine/ui/packages/package.h"

namespace QuarnCore::Engine::Ui {

std::string_view Blueprint::Setting(std::string_view name) const {
  for (const auto& [key, value] : Settings) {
    if (key == name) return value;
  }
  return {};
}

void ItemUse::Set(Ref<const Item> item) {
  if (item == item_) return;
  const Ref<const Item> previous = std::exchange(item_, item);
  // When the new item is null, the previous one supplies the hooks; both cannot be null, since
  // equal items have returned above.
  const auto hooks = (item ? item : previous)->Hooks.lock();
  if (hooks && hooks->OnItemChanged) Guarded([&] { hooks->OnItemChanged(previous.get(), item.get()); });
  if (const auto package = item ? item->Owner.lock() : nullptr) package->LoadTextureOf(*item);
}

Cutout ItemUse::Picture() const {
  const auto package = item_ ? item_->Owner.lock() : nullptr;
  return package ? package->PictureOf(*item_) : Cutout();
}

}  // namespace QuarnCore::Engine::Ui
