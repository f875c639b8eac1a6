/*
 * Describes the action that does nothing and the condition that holds every time, and makes the
 * former.
 */
#include "trigger/nodes/default_nodes.h"

#include "trigger/model/editor_marks.h"

namespace QuarnCore::EventTrigger {

QUARN_DESCRIBE(DoNoting) {
  d.Class("QuarnCore.EventTrigger.Data.DoNoting", Base<AbstractAction>, DescAttribute("什么都不做", "Nothing"),
          SentenceAttribute("什么都不做"));
}

QUARN_DESCRIBE(AlwaysTrue) {
  d.Class("QuarnCore.EventTrigger.Data.AlwaysTrue", Base<AbstractCondition>, DescAttribute("总是可以", "布尔"),
          SentenceAttribute("总是可以"));
}

// A new node at each call, so fields that start with it don't share one.
Ref<AbstractAction> Nothing() {
  return New<DoNoting>();
}

}  // namespace QuarnCore::EventTrigger
