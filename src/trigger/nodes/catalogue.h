#pragma once

#include "reflection/type.h"

// Each file of this folder adds its nodes to the module.
namespace QuarnCore::EventTrigger {

void AddFlowNodes(Module& module);
void AddCoreTriggers(Module& module);
void AddCoreVariables(Module& module);
void AddBooleanValues(Module& module);
void AddNumberValues(Module& module);
void AddStringValues(Module& module);

}  // namespace QuarnCore::EventTrigger
