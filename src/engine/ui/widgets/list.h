#pragma once

#include <functional>
#include <string>

#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine::Ui {

// Children in rows of equal cells, each as large as the first child. It clips them; dragging and the wheel scroll it.
class List final : public Group {
 public:
  List() { Clips = Opaque = true; }

  // The component that items are made of.
  std::string ItemUrl;
  using Renderer = std::function<void(int32_t index, const Ref<Widget>& item)>;
  // Fills an item. What it subscribes to the item, or to anything inside it, takes the place of what it subscribed
  // there when it filled the item before; so it need not ask whether it did.
  Renderer ItemRenderer;
  float Gap = 0;
  // Cells to a row; 0 puts all into one row.
  int32_t Columns = 1;

  int32_t ItemCount() const { return static_cast<int32_t>(Children().size()); }
  // Makes or disposes items at the end, then renders every one, and all of them anew when the renderer has changed
  // their number or taken one off. What it adds by itself isn't rendered. Nothing happens once the list is disposed. An
  // ArgumentOutOfRangeError for a negative count, an InvalidOperationError when no item can be made.
  void SetItemCount(int32_t count);

  // How far the content has been moved up and to the left; never past its ends.
  Vector2 Scroll() const;
  void SetScroll(Vector2 scroll) { scroll_ = scroll; }
  // How far it can be moved; 0 in a direction in which everything fits.
  Vector2 ScrollRoom() const;

  QUARN_DESCRIBED(List);

 private:
  Vector2 OffsetOf(const Widget& child) const override;
  void Disposing() override;
  void Fill(const Renderer& render, int32_t index);
  Vector2 Pitch() const;
  int32_t CellsToARow() const { return Columns > 0 ? Columns : ItemCount(); }

  Vector2 scroll_;
  int32_t items_ = 0;  // those that it renders; its renderer may have added more children
  bool rendering_ = false;
};

}  // namespace QuarnCore::Engine::Ui
