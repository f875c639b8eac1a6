/*
 * Hands every conversion to one replaceable adapter and keeps the adapters that serve single types
 * or families of types. All of it lives in one registry, made on first use and changed without a
 * lock, so registration has to be over before other threads convert.
 */
#include "reflection/text/parser.h"

#include <vector>

#include "core/collections/hash_map.h"
#include "reflection/text/base_parser_adapter.h"

namespace QuarnCore {
namespace {

struct Registry {
  Ref<ParserAdapter> adapter = New<BaseParserAdapter>();
  std::vector<Ref<TypeParserAdapter>> families;  // in registration order
  HashMap<const Type*, Ref<TypeParserAdapter>> exact;
};

Registry& Shared() {
  static Registry registry;
  return registry;
}

}  // namespace

std::string Parser::FloatFormat;

const Ref<ParserAdapter>& Parser::Adapter() {
  return Shared().adapter;
}
void Parser::SetAdapter(Ref<ParserAdapter> adapter) {
  Shared().adapter = std::move(adapter);
}

bool Parser::TryStringToObject(const Text& text, const Type& type, Any& value) {
  return Adapter()->TryParse(text, type, value);
}

Any Parser::StringToObject(const Text& text, const Type& type) {
  Any value;
  // A failed read may have left a zero in the value, so a fresh empty one is returned instead.
  return TryStringToObject(text, type, value) ? value : Any();
}

Text Parser::ObjectToString(const Any& value) {
  return Adapter()->ToString(value);
}

void Parser::RegistParser(Ref<TypeParserAdapter> adapter) {
  if (adapter->IsAssignableFrom()) {
    Shared().families.push_back(std::move(adapter));
  } else {
    // Taken before the call, since the adapter might otherwise be moved away before its type is
    // read.
    const Type* type = &adapter->ParserType();
    Shared().exact.Add(type, std::move(adapter));
  }
}

TypeParserAdapter* Parser::GetTypeAdapter(const Type& type) {
  Ref<TypeParserAdapter> exact;
  if (Shared().exact.TryGetValue(&type, exact)) {
    return exact.get();
  }
  // The first match wins, so a narrow family has to be registered ahead of a wider one.
  for (const auto& family : Shared().families) {
    if (family->Accept(type)) {
      return family.get();
    }
  }
  return nullptr;
}

}  // namespace QuarnCore
