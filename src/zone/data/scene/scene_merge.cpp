/*
 * Merges the contents of several scenes into one, in two phases. First each scene is gathered into
 * nine pending lists, one per kind of element, while clashes are collected; only if there are none
 * are the lists stored in the target. The target's own elements survive only if it is itself among
 * the scenes, which works because nothing is stored until gathering is over.
 */
#include "zone/data/scene/scene_merge.h"

#include <algorithm>

#include "data/xml/xml_util.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

namespace {

using Conflicts = ArrayList<SceneData::CombineConflictInfo>;

// Asked only within one list, so a unit and a region may share a name without clashing.
bool SameElement(const SceneObjectData& a, const SceneObjectData& b) {
  return a.Name == b.Name;
}
// New events are all called "Unnamed", so two that were never renamed count as the same element
// and must be equal in content.
bool SameElement(const ZoneEvent& a, const ZoneEvent& b) {
  return a.Name == b.Name;
}
bool SameElement(const IZoneEnvironmentVar& a, const IZoneEnvironmentVar& b) {
  return a.GetKey() == b.GetKey();
}
// Never a match, so abilities are all kept: one that appears in two scenes ends up in the result
// twice.
bool SameElement(const SceneAbilityData&, const SceneAbilityData&) {
  return false;
}

// One list of the merged scene, while it is gathered.
template <class T>
class CombineData {
 public:
  using List = Ref<ArrayList<Ref<T>>>;

  explicit CombineData(List SceneData::*member) : member_(member) {}

  void Gather(const Ref<SceneData>& scene, Conflicts& conflicts) {
    const List& elements = (*scene).*member_;
    if (!elements) return;
    for (const Ref<T>& element : *elements) {
      if (element) Take(scene, element, conflicts);
    }
  }
  void StoreIn(SceneData& scene) { scene.*member_ = pending_; }

 private:
  // The first element of a name stays and later ones are compared with it by their XML text. If
  // three scenes hold differing versions of one name, the second and the third are each checked
  // against the first, which can give two conflicts. Elements of the same scene are compared too.
  void Take(const Ref<SceneData>& scene, const Ref<T>& element, Conflicts& conflicts) {
    const auto same = std::ranges::find_if(*pending_, [&](const Ref<T>& held) { return SameElement(*held, *element); });
    if (same == pending_->end()) {
      pending_->Add(element);
      owners_.Add(scene);
      return;
    }
    std::string xml = Xml::XmlUtil::ObjectToXmlString(element);
    std::string heldXml = Xml::XmlUtil::ObjectToXmlString(*same);
    if (xml == heldXml) return;
    // owners_ grows in step with pending_, so the index of the held element also finds the scene
    // it came from.
    const auto& owner = owners_.begin()[same - pending_->begin()];
    conflicts.Add({scene, owner, element, *same, std::move(xml), std::move(heldXml)});
  }

  List SceneData::*member_;
  List pending_ = New<ArrayList<Ref<T>>>();
  ArrayList<Ref<SceneData>> owners_;
};

}  // namespace

void SceneData::Combine(const ArrayList<Ref<SceneData>>& scenes) {
  std::tuple lists{
      CombineData(&SceneData::Points),    CombineData(&SceneData::Regions), CombineData(&SceneData::Decorations),
      CombineData(&SceneData::Units),     CombineData(&SceneData::Items),   CombineData(&SceneData::Areas),
      CombineData(&SceneData::Abilities), CombineData(&SceneData::Events),  CombineData(&SceneData::EnvironmentVars)};
  ArrayList<Text> attributes;
  Conflicts conflicts;
  for (const auto& scene : scenes) {
    if (scene->Attributes) {
      for (const Text& attribute : *scene->Attributes) {
        if (attribute) attributes.Add(attribute);
      }
    }
    // The fold runs left to right, so conflicts are ordered by scene first and then by list, from
    // Points to EnvironmentVars.
    std::apply([&](auto&... list) { (list.Gather(scene, conflicts), ...); }, lists);
  }
  if (conflicts.Count() > 0) throw CombineDataException(std::move(conflicts));

  std::apply([&](auto&... list) { (list.StoreIn(*this), ...); }, lists);
  if (attributes.Count() == 0) return;
  // The existing attributes come first and repeated ones are not removed. A new array is built, so
  // others that hold the old one see no change.
  ArrayList<Text> all = Attributes ? ArrayList<Text>(*Attributes) : ArrayList<Text>();
  all.AddRange(attributes);
  Attributes = New<Array<Text>>(all);
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
