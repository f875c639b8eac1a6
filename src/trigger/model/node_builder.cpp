/*
 * Begins the description of a node under its full name, made from the base class and the node's
 * own name, which Named must replace before Node or Nested is called.
 */
#include "trigger/model/node_builder.h"

#include "reflection/records/record_arena.h"

namespace QuarnCore::EventTrigger {

NodeBuilder& NodeBuilder::Named(std::string_view name) {
  name_ = name;
  return *this;
}

void NodeBuilder::Node(std::string_view menu, std::string_view category, std::string_view sentence) {
  const std::string fullName = std::string(base_.Namespace()).append(".").append(name_);
  begin_(builder_, fullName, DescAttribute(menu, category), SentenceAttribute(sentence));
}

void NodeBuilder::Nested(std::string_view menu, std::string_view category, std::string_view sentence) {
  // For a base A.B.Kind and the name Min this gives A.B.Kind+Min, where Node would give A.B.Min.
  const std::string fullName = std::string(base_.FullName()).append("+").append(name_);
  begin_(builder_, fullName, DescAttribute(menu, category), SentenceAttribute(sentence));
}

std::string_view NodeBuilder::Join(std::initializer_list<std::string_view> pieces) {
  std::string text;
  for (const std::string_view piece : pieces) text += piece;
  // The local string ends with this call, so the view must point to the characters kept in the
  // arena.
  return {Detail::RecordArena::Keep<char>(text).data(), text.size()};
}

void AddTypes(Module& module, std::initializer_list<const Type& (*)()> types) {
  module.Types.insert(module.Types.end(), types);
}

}  // namespace QuarnCore::EventTrigger
