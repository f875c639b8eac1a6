#include "data/xml/macros.h"

#include <algorithm>
#include <cstring>

#include "core/collections/hash_map.h"
#include "core/text/text_utils.h"
#include "data/xml/limits.h"
#include "data/xml/xml_nodes.h"

// Defines, templates and the parameters of included files.
namespace QuarnCore::Xml {
namespace {

using XmlUtil::TryGetAttribute;

constexpr int64_t kNodeSize = 64;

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

class Template {
 public:
  Template(const std::string& name, const pugi::xml_node& body, MacroRoom& room)
      : name_(name), body_(body), room_(room) {}

  // Below the copies lie only references of the template to itself, which would never end.
  void Expand(pugi::xml_node parent, int32_t depth) {
    pugi::xml_node first_copy;
    ForEachPresent(parent, [&](const pugi::xml_node& child) {
      if (!IsReference(child)) return;
      pugi::xml_document called;
      const bool is_call = IsNamed(child, "define_call");
      const auto added = AppendContent(parent, depth, is_call ? Called(child, called) : body_, room_);
      if (!added) return;
      parent.remove_child(child);
      if (!first_copy && added != parent) first_copy = added;
    });
    for (auto child = parent.first_child(); child && child != first_copy; child = child.next_sibling()) {
      Expand(child, depth + 1);
    }
  }

 private:
  bool IsReference(const pugi::xml_node& node) const {
    std::string name;
    return (IsNamed(node, "define_ref") || IsNamed(node, "define_call")) &&
           TryGetAttribute(node, "name", name, true, true) && name == name_;
  }
  static bool IsParameter(const pugi::xml_attribute& attribute) {
    return CUtils::StringStartWithIgnoreCase(attribute.name(), "param");
  }

  // The body with the values of a call.
  pugi::xml_node Called(const pugi::xml_node& call, pugi::xml_document& holder) const {
    const auto copy = holder.append_copy(body_);
    for (const pugi::xml_attribute value : call.attributes()) {
      const auto parameter = body_.attribute(value.name());
      if (!IsParameter(value) || !parameter) continue;
      ReplaceBelow(copy, "#{" + std::string(parameter.value()) + "}", value.value(), room_);
    }
    return copy;
  }

  const std::string& name_;
  const pugi::xml_node body_;
  MacroRoom& room_;
};

}  // namespace

void ReplaceBelow(pugi::xml_node node, std::string_view src, std::string_view dst, MacroRoom& room) {
  std::string text;
  int32_t depth = 0;
  for (auto each = NextBelow(node, node, depth); each; each = NextBelow(each, node, depth)) {
    if (each.type() == pugi::node_pcdata && Replace(each.value(), src, dst, room, text)) each.set_value(text.c_str());
    for (pugi::xml_attribute attribute : each.attributes()) {
      if (Replace(attribute.value(), src, dst, room, text)) attribute.set_value(text.c_str());
    }
  }
}

pugi::xml_node AppendContent(pugi::xml_node parent, int32_t depth, const pugi::xml_node& from, MacroRoom& room) {
  int64_t size = 0;
  int32_t below = 0, deepest = 0;
  for (auto node = NextBelow(from, from, below); node; node = NextBelow(node, from, below)) {
    size += kNodeSize + static_cast<int64_t>(std::strlen(node.value()));
    deepest = std::max(deepest, below);
  }
  if (depth + deepest > kMostNested || !room.Take(size)) return {};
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
  for (const auto& [name, define] : TakeDeclared(root, "define", holder)) {
    std::string value;
    if (TryGetAttribute(define, "value", value, false, true)) {
      ReplaceBelow(root, "${" + name + "}", value, room);
    } else {
      Template(name, define, room).Expand(root, 1);
    }
  }
}

void ApplyParameters(pugi::xml_node function, const pugi::xml_node& invoker, MacroRoom& room) {
  pugi::xml_document holder;
  for (const auto& [name, parameter] : TakeDeclared(function, "parameter", holder)) {
    std::string value;
    if (!TryGetAttribute(invoker, name, value, false)) TryGetAttribute(parameter, "default", value, false, true);
    ReplaceBelow(function, "${" + name + "}", value, room);
  }
}

void XmlUtil::ReplaceAllText(pugi::xml_node node, std::string_view src, std::string_view dst) {
  if (src.empty()) throw ArgumentError("There is no text to replace");
  MacroRoom room;
  ReplaceBelow(node, src, dst, room);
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
