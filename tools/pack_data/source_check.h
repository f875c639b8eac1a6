#pragma once

#include <string>
#include <vector>

#include "reflection/type.h"
#include "tools/pack_data/mistakes.h"
#include "tools/pack_data/scene_names.h"
#include "tools/pack_data/source_document.h"

// What a source says of templates and worlds that may be in other sources.
struct Reference {
  std::string place;
  const QuarnCore::Type* kind;  // of the template; null for a world
  std::string name;             // an ID, or a path below the root
};

// The client passes over what it can't read in a document. This tells of all that it would pass over.
class SourceCheck {
 public:
  SourceCheck(const SourceDocument& source, Mistakes& mistakes, std::vector<Reference>& references, SceneNames& names)
      : source_(source), mistakes_(mistakes), references_(references), names_(names) {}

  // For an element that is to become a `place`.
  void Check(const pugi::xml_node& element, const QuarnCore::Type& place);

 private:
  using Type = QuarnCore::Type;
  using Marks = QuarnCore::Attributes;

  void Tell(const pugi::xml_node& element, const std::string& text);
  void CheckValue(const pugi::xml_node& element, const Type& place, const Marks& marks);
  void CheckSingle(const pugi::xml_node& element, const Type& type, const Marks& marks);
  void CheckMember(const pugi::xml_node& element, const Type& owner);
  void CollectNames(const pugi::xml_node& element, const Type& type);
  // Null, and told, for a name of no class or of one that doesn't fit.
  const Type* NamedType(const pugi::xml_node& element, const char* attribute, const Type& place);
  // Tells of whatever else the element holds.
  std::vector<pugi::xml_node> ElementsIn(const pugi::xml_node& element);

  const SourceDocument& source_;
  Mistakes& mistakes_;
  std::vector<Reference>& references_;
  SceneNames& names_;
};
