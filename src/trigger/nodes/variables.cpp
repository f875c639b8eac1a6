/*
 * Registers the variable nodes of the four core kinds, with the local setters that AddVariables
 * leaves out.
 */
#include "trigger/nodes/variables.h"

#include "trigger/nodes/catalogue.h"

namespace QuarnCore::EventTrigger {

void AddCoreVariables(Module& module) {
  AddVariables<StringKind, IntegerKind, RealKind, BooleanKind>(module);
  AddBothForms<SetVariable, LocalStore, StringKind, IntegerKind, RealKind, BooleanKind>(module);
}

}  // namespace QuarnCore::EventTrigger
