#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/event.h"
#include "engine/ui/packages/item.h"
#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Engine::Ui {

class Group;

// One thing of the game's screens. Widgets form a tree of their own below the Root, apart from the scene's; they count
// in pixels of the design size, from the top left of their parent. They are always held by a Ref.
class Widget : public Object, public std::enable_shared_from_this<Widget> {
 public:
  Widget() = default;
  Widget(const Widget&) = delete;
  Widget& operator=(const Widget&) = delete;

  std::string Name;
  // Of its top left corner; of the pivot when that is the anchor.
  Vector2 Position;
  // What it is scaled and turned about, in fractions of its size.
  Vector2 Pivot;
  bool PivotIsAnchor = false;
  Vector2 Scale = Vector2::One;
  float Angle = 0;  // degrees, clockwise
  float Alpha = 1;
  bool Visible = true;
  bool Touchable = true;
  // Only kept: whether it is drawn in batches, and where it rests between two showings as a popup.
  bool Batching = false;
  WeakRef<Group> Home;
  // What is subscribed inside a window belongs to its own openings, not to those of one that it lies in.
  bool IsWindow = false;

  // A click on it or on something inside it, which is the argument. The innermost widget hears of it first.
  Event<Ref<Widget>> OnClick;
  // It is no longer below the Root, because it or an ancestor was taken off.
  Event<> OnRemoved;

  // That of its parent, until it is given one.
  Vector2 Size() const;
  void SetSize(Vector2 size) { size_ = size; }

  Ref<Group> Parent() const;
  // Whether it is that widget or lies somewhere inside it.
  bool IsWithin(const Widget& other) const;
  bool IsOnScreen() const;
  void RemoveFromParent();

  // Each event of it and of what it holds.
  using VisitEvent = std::function<void(HandlerList& event)>;
  virtual void EachEvent(const VisitEvent& visit);
  // Each use of a pool's widget begins with this, and each opening of a window: what the one before has subscribed to
  // it, or to anything inside it, goes when the same event gets a new handler.
  void BeginUse();
  // None before the first use.
  EventToken UsedSince() const { return usedSince_; }
  // For what is used along with another widget. A window inside it is left out.
  virtual void LetReplace(EventToken since);

  // Between its own coordinates and pixels from the top left of the screen.
  Vector2 ToScreen(Vector2 point) const { return PlaceOnScreen().Outward(point); }
  Vector2 FromScreen(Vector2 point) const { return PlaceOnScreen().Inward(point).value_or(Vector2()); }
  // Its middle, as `InputQueue` counts.
  Vector2 ClickPoint() const;

  // Of the item that it was made of; empty for none.
  std::string Url() const { return origin_.Url(); }
  void SetOrigin(Ref<const Item> item) { origin_.Set(std::move(item)); }
  // Whether the URL now leads to another item, or to none, as after a change of language.
  bool IsOutdated() const;

  // Takes it off its parent, disposes what it holds, and lets go of its items and handlers, also of those that come
  // later. What it holds stays inside it: an answer to a window that was closed meanwhile still finds what it fills,
  // and nothing happens.
  void Dispose();
  bool IsDisposed() const { return disposed_; }

  // In its parent's coordinates, both.
  void Draw(const Pen& pen) const;
  Ref<Widget> HitAt(Vector2 point);

  QUARN_DESCRIBED(Widget);

 protected:
  virtual void DrawContent(const Pen&) const {}
  // The topmost widget at a point in its own coordinates.
  virtual Ref<Widget> HitContent(Vector2 point);
  // The size that it has until it is given one, when that is not its parent's.
  virtual std::optional<Vector2> NaturalSize() const { return std::nullopt; }
  virtual void Disposing() {}
  virtual Placement Place() const;
  bool Covers(Vector2 point) const;

 private:
  friend class Group;

  Placement PlaceOnScreen() const;

  Group* parent_ = nullptr;
  std::optional<Vector2> size_;
  ItemUse origin_;
  EventToken usedSince_ = EventToken::None;
  bool disposed_ = false;
};

}  // namespace QuarnCore::Engine::Ui
