/*
 * Works out a widget's size, place and hits from its own values and its parent's, and runs its use
 * and disposal. Questions about the screen climb the parent pointers up to the Root, while drawing
 * and hits come down through the virtual content methods. Nothing is cached, so a change to a
 * parent shows in the next answer.
 */
#include "engine/ui/widgets/widget.h"

#include "engine/ui/packages/package.h"
#include "engine/ui/root.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(Widget) {
  d.Class("QuarnCore.Engine.Ui.Widget", Base<Object>);
}

Vector2 Widget::Size() const {
  const std::optional<Vector2> own = size_ ? size_ : NaturalSize();
  if (!parent_) return own.value_or(Vector2());
  // The parent has the last word even on a size that was set, as a bar does with its fill.
  return parent_->SizeOf(*this, own ? *own : parent_->Size());
}

Ref<Group> Widget::Parent() const {
  return parent_ ? StaticCast<Group>(parent_->shared_from_this()) : nullptr;
}

bool Widget::IsWithin(const Widget& other) const {
  return this == &other || (parent_ && parent_->IsWithin(other));
}

bool Widget::IsOnScreen() const {
  return parent_ ? parent_->IsOnScreen() : dynamic_cast<const Root*>(this) != nullptr;
}

void Widget::RemoveFromParent() {
  if (parent_) parent_->Remove(shared_from_this());
}

void Widget::EachEvent(const VisitEvent& visit) {
  visit(OnClick);
  visit(OnRemoved);
}

void Widget::BeginUse() {
  // Must come before the new mark: it frees the handlers of the former use for replacement. On the
  // first use the mark is None and nothing happens.
  LetReplace(usedSince_);
  usedSince_ = HandlerList::Latest();
}

void Widget::LetReplace(EventToken since) {
  if (since == EventToken::None) return;
  EachEvent([=](HandlerList& event) { event.LetReplace(since); });
}

Vector2 Widget::ClickPoint() const {
  const Vector2 middle = ToScreen(Size() / 2);
  // Counted from the bottom: a middle 80 below the top of a screen 1080 high gives 1000.
  return {middle.X, Screen::Size().Y - middle.Y};
}

void Widget::Dispose() {
  // Leaving the parent may drop the last other Ref.
  const auto keep = shared_from_this();
  const bool wasDisposed = std::exchange(disposed_, true);
  // A child disposed along with its parent stays inside it; a second Dispose takes it off.
  if (wasDisposed || !parent_ || !parent_->IsDisposed()) RemoveFromParent();
  if (wasDisposed) return;
  Disposing();
  // Closed last, so that OnRemoved still reached its handlers above.
  EachEvent([](HandlerList& event) { event.Close(); });
  origin_.Set(nullptr);
}

bool Widget::IsOutdated() const {
  return Package::FindItem(Url()) != origin_.Get();
}

void Widget::Draw(const Pen& pen) const {
  if (Visible) DrawContent(pen.At(Place()).Tinted({1, 1, 1, Alpha}));
}

Ref<Widget> Widget::HitAt(Vector2 point) {
  const std::optional<Vector2> inside = Visible && Touchable ? Place().Inward(point) : std::nullopt;
  return inside ? HitContent(*inside) : nullptr;
}

Ref<Widget> Widget::HitContent(Vector2 point) {
  return Covers(point) ? shared_from_this() : nullptr;
}

bool Widget::Covers(Vector2 point) const {
  const Vector2 size = Size();
  return RectangleF(0, 0, size.X, size.Y).Contains(point);
}

Placement Widget::Place() const {
  const Vector2 pivot = Pivot * Size();
  const Vector2 anchor =
      Position + (PivotIsAnchor ? Vector2() : pivot) + (parent_ ? parent_->OffsetOf(*this) : Vector2());
  // Applied from right to left: the pivot goes to the origin, then come scale, turn and the move
  // to the anchor. With size 100 by 40, pivot 0.5 and position (10, 10), the anchor is (60, 30),
  // so an unturned, unscaled corner lands on (10, 10).
  return Placement::Moved(anchor) * Placement::Turned(Angle) * Placement::Scaled(Scale) * Placement::Moved(-pivot);
}

Placement Widget::PlaceOnScreen() const {
  return parent_ ? parent_->PlaceOnScreen() * Place() : Place();
}

}  // namespace QuarnCore::Engine::Ui
