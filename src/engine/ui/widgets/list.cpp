/*
 * Makes the number of children fit the item count, has a renderer fill them, and lays them out in
 * a scrolled grid. The grid is not stored: offsets and scroll room are worked out from the
 * children, the first child's size and the gap whenever they are asked for.
 */
#include "engine/ui/widgets/list.h"

#include <algorithm>

#include "core/finally.h"
#include "engine/ui/packages/factory.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(List) {
  d.Class("QuarnCore.Engine.Ui.List", Base<Group>);
}

void List::SetItemCount(int32_t count) {
  if (count < 0) throw ArgumentOutOfRangeError("A list can't have " + std::to_string(count) + " items");
  if (IsDisposed()) {
    ItemRenderer = nullptr;  // one that came late may hold the list's own page
    return;
  }
  // Handlers and the renderer may drop the last outside Ref to the list.
  const auto keep = shared_from_this();
  const bool wasEmpty = ItemCount() == 0;  // then it may have been told where to stand once it has items
  while (ItemCount() > count) {
    const Ref<Widget> last = Children().back();
    Remove(last);
    last->Dispose();
  }
  if (!wasEmpty) scroll_ = Scroll();  // items that come later don't move it
  while (ItemCount() < count) {
    const Ref<Widget> item = Factory::Make(ItemUrl);
    if (!item) throw InvalidOperationError("The list has no item \"" + ItemUrl + "\"");
    Add(item);
  }
  items_ = count;
  // A call from within the renderer only changes the children and the count; the outer loop below
  // does the rendering.
  if (std::exchange(rendering_, true)) return;
  const Finally rendered{[this] { rendering_ = false; }};
  const auto render = ItemRenderer;  // it may replace itself, or change the list
  for (int32_t i = 0; render && i < items_ && !IsDisposed();) {
    const int32_t before = items_;
    Fill(render, i);
    items_ = std::min(items_, ItemCount());
    // If the renderer cuts 5 items to 3 while filling one, the loop starts again at 0 with 3.
    i = items_ == before ? i + 1 : 0;
  }
}

void List::Fill(const Renderer& render, int32_t index) {
  const Ref<Widget> item = Children()[index];
  // Runs after the renderer, also when it throws. The mark is taken before, so it parts the former
  // handlers from the new ones.
  const Finally filled{
      [&, begun = HandlerList::Latest()] { item->EachEvent([&](HandlerList& event) { event.ReplaceFormer(begun); }); }};
  render(index, item);
}

Vector2 List::Scroll() const {
  // Cut on reading, so a position set before there are items is kept until they come.
  return Vector2::Clamp(scroll_, {}, ScrollRoom());
}

Vector2 List::ScrollRoom() const {
  if (Children().empty()) return {};
  // 7 items in 3 columns make (7 - 1) / 3 + 1 = 3 rows.
  const int32_t columns = std::min(CellsToARow(), ItemCount()), rows = (ItemCount() - 1) / columns + 1;
  // No gap follows the last cell: 3 columns of 100 with a gap of 10 are 330 - 10 = 320 wide.
  const Vector2 content = Pitch() * Vector2(static_cast<float>(columns), static_cast<float>(rows)) - Vector2(Gap);
  return Vector2::Max({}, content - Size());
}

Vector2 List::OffsetOf(const Widget& child) const {
  const auto found = std::ranges::find_if(Children(), [&](const Ref<Widget>& it) { return it.get() == &child; });
  const auto index = found - Children().begin();
  // With 3 columns, index 4 is in column 1 of row 1.
  const Vector2 cell(static_cast<float>(index % CellsToARow()), static_cast<float>(index / CellsToARow()));
  return cell * Pitch() - Scroll();
}

void List::Disposing() {
  Group::Disposing();
  // A renderer that holds the list's page would otherwise keep both alive.
  ItemRenderer = nullptr;
}

Vector2 List::Pitch() const {
  return Children().front()->Size() + Vector2(Gap);
}

}  // namespace QuarnCore::Engine::Ui
