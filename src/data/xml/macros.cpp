#include "data/xml/macros.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <optional>

#include "core/collections/hash_map.h"
#include "core/text/text_utils.h"
#include "data/xml/limits.h"
#include "data/xml/xml_nodes.h"

// Defines, templates and the parameters of included files.
namespace QuarnCore::Xml {
namespace {

using XmlUtil::TryGetAttribute;

constexpr int64_t kNodeSize = 64;
constexpr int64_t kReadsPerByte = 16;  // reading a text again takes room too, or its time would have no bound

// With its attributes, without its children.
int64_t SizeOf(const pugi::xml_node& node) {
  const auto size = [](const auto& part) {
    return kNodeSize + static_cast<int64_t>(std::strlen(part.name()) + std::strlen(part.value()));
  };
  int64_t total = size(node);
  for (const pugi::xml_attribute attribute : node.attributes()) total += size(attribute);
  return total;
}

bool IsNamed(const pugi::xml_node& node, std::string_view name) {
  return node.type() == pugi::node_element && CUtils::StringEqualsIgnoreCase(std::string_view(node.name()), name);
}

// True when the text was replaced.
bool Replace(std::string_view text, std::string_view src, std::string_view dst, MacroRoom& room, std::string& result) {
  size_t found = text.find(src);
  if (found == std::string_view::npos) return false;
  result.clear();
  for (; found != std::string_view::npos; found = text.find(src)) {
    if (!room.Take(static_cast<int64_t>(dst.size()))) return false;
    result.append(text.substr(0, found)).append(dst);
    text.remove_prefix(found + src.size());
  }
  result.append(text);
  return true;
}

// Calls `visit` with the node, if it is a text, and with each of its attributes: all have `value` and `set_value`.
template <class F>
void ForEachText(const pugi::xml_node& node, const F& visit) {
  if (node.type() == pugi::node_pcdata) visit(node);
  for (const pugi::xml_attribute attribute : node.attributes()) visit(attribute);
}

void ReplaceIn(const pugi::xml_node& node, std::string_view src, std::string_view dst, MacroRoom& room) {
  std::string replaced;
  ForEachText(node, [&](auto text) {
    if (Replace(text.value(), src, dst, room, replaced)) text.set_value(replaced.c_str());
  });
}

// The elements of one kind that a document declares by name, taken out of it, in the order of their first names.
HashMap<std::string, pugi::xml_node> TakeDeclared(pugi::xml_node root, std::string_view kind,
                                                  pugi::xml_document& holder) {
  HashMap<std::string, pugi::xml_node> declared;
  std::string name;
  ForEachPresent(root, [&](const pugi::xml_node& child) {
    if (!IsNamed(child, kind) || !TryGetAttribute(child, "name", name, true, true)) return;
    declared.Put(name, holder.append_copy(child));
    root.remove_child(child);
  });
  return declared;
}

// Macros that apply one after the other, each to what the earlier ones have made. One walk does it for all of them:
// every node passes through just those that it names.
class Macros {
 public:
  // `opening` and "}" enclose the name of a value in a text.
  Macros(std::string_view opening, MacroRoom& room) : opening_(opening), room_(room) {}

  void AddValue(const std::string& name, std::string value) { Add({name, std::move(value), {}}); }
  void AddTemplate(const std::string& name, pugi::xml_node body) { Add({name, {}, body}); }

  void ApplyBelow(pugi::xml_node root) {
    if (!macros_.empty()) ApplyBelow(root, 1, 0);
  }

 private:
  struct Macro {
    std::string name;
    std::string value;
    pugi::xml_node body;  // of a template
  };
  struct Child {
    pugi::xml_node node;  // null once a template has taken its place
    size_t first;         // the first macro that sees it
  };
  static constexpr size_t kNone = SIZE_MAX;

  void Add(Macro macro) {
    longest_name_ = std::max(longest_name_, macro.name.size());
    if (places_.TryAdd(macro.name, macros_.size())) macros_.push_back(std::move(macro));
  }

  // Templates append their copies, so the references among the children take their turns in the order of the macros.
  void ApplyBelow(pugi::xml_node parent, int32_t depth, size_t first) {
    std::vector<Child> children;
    std::multimap<size_t, size_t> references;  // the place of a template, and that of a child
    const auto advance = [&](size_t child, size_t from) {
      if (const size_t place = Advance(children[child].node, from); place != kNone) references.emplace(place, child);
    };
    const auto enter = [&](pugi::xml_node node, size_t from) {
      for (; node; node = node.next_sibling()) {
        children.push_back({node, from});
        advance(children.size() - 1, from);
      }
    };
    enter(parent.first_child(), first);
    while (!references.empty()) {
      const auto turn = references.extract(references.begin());
      const size_t place = turn.key(), child = turn.mapped();
      const auto added = Expand(macros_[place].body, children[child].node, depth);
      if (!added) {
        advance(child, place + 1);
        continue;
      }
      parent.remove_child(std::exchange(children[child].node, {}));
      if (added != parent) enter(added, place + 1);
    }
    for (const Child& child : children) {
      if (child.node.first_child()) ApplyBelow(child.node, depth + 1, child.first);
    }
  }

  // Puts values into the node's own texts until it refers to a template, whose place is then given.
  size_t Advance(const pugi::xml_node& node, size_t from) {
    while (!room_.IsUsedUp()) {
      size_t value = kNone;
      ForEachText(node, [&](const auto& text) { value = std::min(value, FirstValueIn(text.value(), from)); });
      const size_t reference = ReferredTemplate(node, from);
      if (reference <= value) return reference;
      ReplaceIn(node, std::string(opening_) + macros_[value].name + "}", macros_[value].value, room_);
      room_.Take(SizeOf(node) / kReadsPerByte);
      from = value + 1;
    }
    return kNone;
  }

  size_t PlaceOf(std::string_view name, size_t from, bool is_template) const {
    const size_t* place = places_.Find(name);
    return place && *place >= from && !macros_[*place].body.empty() == is_template ? *place : kNone;
  }

  size_t FirstValueIn(std::string_view text, size_t from) const {
    size_t first = kNone;
    for (size_t at; (at = text.find(opening_)) != text.npos;) {
      text.remove_prefix(at + opening_.size());
      const size_t end = text.substr(0, longest_name_ + 1).find('}');
      if (end != text.npos) first = std::min(first, PlaceOf(text.substr(0, end), from, false));
    }
    return first;
  }

  size_t ReferredTemplate(const pugi::xml_node& node, size_t from) const {
    std::string name;
    const bool refers = (IsNamed(node, "define_ref") || IsNamed(node, "define_call")) &&
                        TryGetAttribute(node, "name", name, true, true);
    return refers ? PlaceOf(name, from, true) : kNone;
  }

  // Appends the body to the reference's parent, for a call with the values of its parameters.
  pugi::xml_node Expand(const pugi::xml_node& body, const pugi::xml_node& reference, int32_t depth) {
    if (room_.IsUsedUp()) return {};
    if (!IsNamed(reference, "define_call")) return AppendContent(reference.parent(), depth, body, room_);
    Macros parameters("#{", room_);
    for (const pugi::xml_attribute value : reference.attributes()) {
      if (!CUtils::StringStartWithIgnoreCase(value.name(), "param")) continue;
      if (const auto parameter = body.attribute(value.name())) parameters.AddValue(parameter.value(), value.value());
    }
    room_.Take(SizeOf(body) / kReadsPerByte);
    pugi::xml_document holder;
    const auto called = holder.append_copy(body);
    parameters.ApplyBelow(called);
    return AppendContent(reference.parent(), depth, called, room_);
  }

  const std::string_view opening_;
  MacroRoom& room_;
  std::vector<Macro> macros_;
  HashMap<std::string, size_t> places_;
  size_t longest_name_ = 0;
};

}  // namespace

pugi::xml_node AppendContent(pugi::xml_node parent, int32_t depth, const pugi::xml_node& from, MacroRoom& room) {
  if (room.IsUsedUp()) return {};
  int64_t size = 0;
  int32_t below = 0, deepest = 0;
  for (auto node = NextBelow(from, from, below); node; node = NextBelow(node, from, below)) {
    size += SizeOf(node);
    deepest = std::max(deepest, below);
  }
  if (!room.Take(size) || depth + deepest > kMostNested) return {};
  pugi::xml_node first = parent;
  for (const pugi::xml_node child : from) {
    const auto copy = parent.append_copy(child);
    if (first == parent) first = copy;
  }
  return first;
}

void ApplyDefines(pugi::xml_document& doc, MacroRoom& room) {
  const auto root = doc.document_element();
  pugi::xml_document holder;
  Macros defines("${", room);
  for (const auto& [name, define] : TakeDeclared(root, "define", holder)) {
    std::string value;
    if (TryGetAttribute(define, "value", value, false, true)) {
      defines.AddValue(name, value);
    } else {
      defines.AddTemplate(name, define);
    }
  }
  defines.ApplyBelow(root);
}

void ApplyParameters(pugi::xml_node function, const pugi::xml_node& invoker, MacroRoom& room) {
  pugi::xml_document holder;
  Macros parameters("${", room);
  for (const auto& [name, parameter] : TakeDeclared(function, "parameter", holder)) {
    std::string value;
    if (!TryGetAttribute(invoker, name, value, false)) TryGetAttribute(parameter, "default", value, false, true);
    parameters.AddValue(name, value);
  }
  parameters.ApplyBelow(function);
}

void XmlUtil::ReplaceAllText(pugi::xml_node node, std::string_view src, std::string_view dst) {
  if (src.empty()) throw ArgumentError("There is no text to replace");
  MacroRoom room;
  int32_t depth = 0;
  for (auto each = NextBelow(node, node, depth); each; each = NextBelow(each, node, depth))
    ReplaceIn(each, src, dst, room);
}

void XmlUtil::ProcessMacroDefine(pugi::xml_document& doc) {
  MacroRoom room;
  ApplyDefines(doc, room);
}

void XmlUtil::ProcessMacroParameter(pugi::xml_node function, const pugi::xml_node& invoker) {
  MacroRoom room;
  ApplyParameters(function, invoker, room);
}

}  // namespace QuarnCore::Xml
