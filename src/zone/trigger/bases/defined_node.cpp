/*
 * Keeps a node's texts as strings of its own, and at each description hands them to the builder as
 * a nested or an ordinary node.
 */
#include "zone/trigger/bases/defined_node.h"

namespace QuarnCore::GameData::EventTrigger::Defined {

Heading::Heading(const NodeTexts& texts, bool nested)
    : name(texts.name), menu(texts.menu), category(texts.category), sentence(texts.sentence), nested(nested) {}

Heading::~Heading() = default;

void Heading::Describe(NodeBuilder& d) const {
  const NodeTexts texts{name, menu, category, sentence};
  nested ? texts.Nested(d) : texts.Node(d);
}

}  // namespace QuarnCore::GameData::EventTrigger::Defined
