#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/widgets/widget.h"

namespace QuarnCore::Engine::Ui {

class Transition;

// A widget that holds others, drawn in their order: a page, a window, a part of one.
class Group : public Widget {
 public:
  ~Group() override;

  // Nothing is seen or hit outside its size.
  bool Clips = false;
  // It is hit also where none of its children is.
  bool Opaque = false;

  // On top of the others, also when it was here before. Nothing happens once the group is disposed. An
  // InvalidOperationError for a disposed child, and for one that this group lies in.
  void Add(Ref<Widget> child);
  // Nothing happens for one that is no child.
  void Remove(Ref<Widget> child);
  const std::vector<Ref<Widget>>& Children() const { return children_; }

  // The widget at "child/grandchild", or none. The empty path is this one.
  Ref<Widget> Find(std::string_view path);
  // None also for one of another class.
  template <class T>
  Ref<T> Find(std::string_view path) {
    return As<T>(Find(path));
  }

  Ref<Transition> AddTransition(std::string name);
  // None when it has none of that name.
  Ref<Transition> TransitionNamed(std::string_view name) const;
  // Its own, and those of the groups inside it.
  void StopTransitions();

  void EachEvent(const VisitEvent& visit) override;
  void LetReplace(EventToken since) override;

  QUARN_DESCRIBED(Group);

 protected:
  void DrawContent(const Pen& pen) const override;
  Ref<Widget> HitContent(Vector2 point) override;
  void Disposing() override;

  // For groups that lay their children out: the size that a child gets, and what is added to its position.
  virtual Vector2 SizeOf(const Widget&, Vector2 wanted) const { return wanted; }
  virtual Vector2 OffsetOf(const Widget&) const { return {}; }

 private:
  friend class Widget;

  void Unlink(Widget& child);

  std::vector<Ref<Widget>> children_;
  std::vector<Ref<Transition>> transitions_;
};

}  // namespace QuarnCore::Engine::Ui
