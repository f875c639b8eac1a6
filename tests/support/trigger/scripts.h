#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "trigger/model/node_bases.h"

// Scripts written in code, by the names of their nodes and fields:
//
//   Node("ConditionAction", {{"Condition", true}, {"Action", Node("ShowMessageBox", {{"Message", "hello"}})}})
namespace QuarnCore::Scripts {

struct FieldValue {
  std::string_view name;
  Any value;  // a boolean, integer, real or text becomes a literal where the field takes a node
};

// "UnitValue.Trigging" is a nested class. A name that the zone and the core both have means the zone's.
Any Node(std::string_view name, const std::vector<FieldValue>& fields = {});
void SetField(const Any& node, const FieldValue& field);
// For a field that is a list.
Any ListOf(std::initializer_list<Any> items);
// The value as a node: a literal, unless it is one already.
Any AsNode(const Any& value);
std::string SentenceOf(const Any& node);

// Nodes that call back.
using Callback = std::function<void(EventTrigger::EventExecutor& api, const EventTrigger::IEventArguments& args)>;
Any Call(Callback callback);
// A trigger that never fires.
Any Watcher(Callback onListen, std::function<void()> onDispose = nullptr);
// An action that appends the text of the value, and a blank, to `notes`.
Any Note(std::string& notes, const Any& value);
// An action that fails with "broken".
Any Broken();

// An event. Its conditions are boolean values.
struct Script {
  std::string name = "Unnamed";
  std::vector<Any> locals = {};
  std::vector<Any> triggers = {};
  std::vector<Any> conditions = {};
  std::vector<Any> actions = {};
  int32_t delayMS = 0;
  bool active = true;
};
Ref<EventTrigger::IEventDataNode> EventOf(const Script& script);

}  // namespace QuarnCore::Scripts
