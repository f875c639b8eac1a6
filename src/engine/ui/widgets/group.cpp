/*
 * Keeps the child list of a group and passes drawing, hits, events and disposal on to the
 * children. A child's raw parent pointer and its place in the list change together, in Add and
 * Unlink. OnRemoved is raised only after the tree has changed, so handlers see the new state and
 * may change it again.
 */
#include "engine/ui/widgets/group.h"

#include <algorithm>

#include "engine/log/engine_log.h"
#include "engine/ui/transition.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(Group) {
  d.Class("QuarnCore.Engine.Ui.Group", Base<Widget>);
}

namespace {

void TellRemoved(const Ref<Widget>& widget) {
  if (widget->IsOnScreen()) return;  // a handler has put it back
  Guarded([&] { widget->OnRemoved(); });
  // Copied, since a handler may add or remove children meanwhile.
  if (const auto group = As<Group>(widget)) std::ranges::for_each(std::vector(group->Children()), TellRemoved);
}

}  // namespace

Group::~Group() {
  // A child can outlive the group when others hold it, and its raw pointer would then dangle.
  for (const Ref<Widget>& child : children_) child->parent_ = nullptr;
}

void Group::Add(Ref<Widget> child) {
  if (IsDisposed()) return;
  if (child->IsDisposed()) throw InvalidOperationError("A disposed widget can't be shown");
  if (IsWithin(*child)) throw InvalidOperationError("A widget can't be put into itself");
  // Read before Unlink, which cuts the child off from the Root. A move to another place on screen
  // raises nothing, as TellRemoved checks the new place first.
  const bool wasOnScreen = child->IsOnScreen();
  if (child->parent_) child->parent_->Unlink(*child);
  children_.push_back(child);
  child->parent_ = this;
  if (wasOnScreen) TellRemoved(child);
}

void Group::Remove(Ref<Widget> child) {
  if (child->parent_ != this) return;
  Unlink(*child);
  // The child is unlinked by now, so the group is asked instead.
  if (IsOnScreen()) TellRemoved(child);
}

Ref<Widget> Group::Find(std::string_view path) {
  if (path.empty()) return shared_from_this();
  const size_t slash = path.find('/');
  // For "a/b" this looks for "a", which then looks for "b". The first child of that name decides,
  // even if a later one would have the rest of the path.
  const auto child = std::ranges::find_if(children_, [&](const auto& it) { return it->Name == path.substr(0, slash); });
  if (child == children_.end()) return nullptr;
  if (slash == path.npos) return *child;
  const auto group = As<Group>(*child);
  return group ? group->Find(path.substr(slash + 1)) : nullptr;
}

Ref<Transition> Group::AddTransition(std::string name) {
  return transitions_.emplace_back(New<Transition>(std::move(name), StaticCast<Group>(shared_from_this())));
}

Ref<Transition> Group::TransitionNamed(std::string_view name) const {
  const auto found = std::ranges::find_if(transitions_, [&](const auto& it) { return it->Name == name; });
  return found == transitions_.end() ? nullptr : *found;
}

void Group::StopTransitions() {
  for (const Ref<Transition>& transition : transitions_) transition->Stop();
  for (const Ref<Widget>& child : children_) {
    if (const auto group = As<Group>(child)) group->StopTransitions();
  }
}

void Group::EachEvent(const VisitEvent& visit) {
  Widget::EachEvent(visit);
  for (const Ref<Widget>& child : children_) child->EachEvent(visit);
}

void Group::LetReplace(EventToken since) {
  if (since == EventToken::None) return;
  // The base version visits this widget's own events only; the virtual one would also reach into
  // windows below.
  Widget::EachEvent([=](HandlerList& event) { event.LetReplace(since); });
  for (const Ref<Widget>& child : children_) {
    if (!child->IsWindow) child->LetReplace(since);
  }
}

void Group::DrawContent(const Pen& pen) const {
  const Pen inside = Clips ? pen.Clipped(Size()) : pen;
  for (const Ref<Widget>& child : children_) child->Draw(inside);
}

Ref<Widget> Group::HitContent(Vector2 point) {
  if (Clips && !Covers(point)) return nullptr;
  // Backwards, because the last child is drawn on top.
  for (auto child = children_.rbegin(); child != children_.rend(); ++child) {
    if (Ref<Widget> hit = (*child)->HitAt(point)) return hit;
  }
  return Opaque ? Widget::HitContent(point) : nullptr;
}

void Group::Disposing() {
  StopTransitions();
  // Copied, because a child that was already disposed takes itself out of the list here.
  for (const Ref<Widget>& child : std::vector(children_)) child->Dispose();
}

void Group::Unlink(Widget& child) {
  // Cleared first, since the erased Ref may be the last one in the tree; Add and Remove hold their
  // own.
  child.parent_ = nullptr;
  std::erase_if(children_, [&](const Ref<Widget>& it) { return it.get() == &child; });
}

}  // namespace QuarnCore::Engine::Ui
