/*
 * Describes the base classes of the node kinds, lets a value be computed outside a firing, and
 * builds the names of closed generic types.
 */
#include "trigger/model/node_bases.h"

#include "core/text/text_arg.h"
#include "reflection/desc_attributes.h"
#include "trigger/runtime/event_executor.h"

namespace QuarnCore::EventTrigger {

QUARN_DESCRIBE(AbstractAction) {
  d.Class("QuarnCore.EventTrigger.Data.AbstractAction", Base<EventExternalizable>);
}

QUARN_DESCRIBE(AbstractCondition) {
  d.Class("QuarnCore.EventTrigger.Data.AbstractCondition", Base<EventExternalizable>);
}

QUARN_DESCRIBE(AbstractTrigger) {
  d.Class("QuarnCore.EventTrigger.Data.AbstractTrigger", Base<EventExternalizable>);
}

QUARN_DESCRIBE(AbstractValue) {
  d.Class("QuarnCore.EventTrigger.Data.AbstractValue", Base<EventExternalizable>, Implements<IEventValue>);
}

QUARN_DESCRIBE(EventLocalVar) {
  d.Class("QuarnCore.EventTrigger.Data.EventLocalVar", Base<EventExternalizable>, DescAttribute("临时变量"),
          ExpandableAttribute());
  QUARN_FIELD(Key, DescAttribute("变量名"));
}

Any AbstractValue::GetEnvValue(EventExecutor& api) const {
  // The temporary arguments live until the whole expression is done, so the reference stays valid
  // throughout the call.
  return GetEnvValue(api, *api.CreateEventArguments());
}

std::string ClosedTypeName(std::string_view definition, std::initializer_list<const Type*> arguments) {
  std::string names;
  // The arguments A.X and B.Y for the definition N.Pair become [A.X],[B.Y], and the full name is
  // N.Pair`2[[A.X],[B.Y]].
  for (const Type* argument : arguments) names += FormatText(names.empty() ? "[{0}]" : ",[{0}]", argument->FullName());
  return FormatText("{0}`{1}[{2}]", definition, arguments.size(), names);
}

}  // namespace QuarnCore::EventTrigger
