/*
 * Writes the Markdown listing of the event nodes and of the members that scripts read by name,
 * taken from reflection. SceneNodesReference registers the host's types, collects the concrete
 * node types once, and hands that list both to NodeGroups, which puts it under headings, and to
 * MembersText, which searches it for readers. Defaults come from a newly made object, so a changed
 * constructor shows in the text. Registration has to come first, as NodeTypes looks its modules up
 * by name. Node types and owners are sorted before they are written, so that start-up order
 * doesn't show.
 */
#include <algorithm>

#include "data/xml/xml_nodes.h"
#include "data/xml/xml_serializer.h"
#include "data/xml/xml_util.h"
#include "reference/references.h"
#include "reference/value_texts.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "reflection/comparers.h"
#include "trigger/model/editor_marks.h"
#include "zone/host/runtime/zone_host_types.h"
#include "zone/trigger/adapter/zone_event_name_space.h"

namespace Reference {

using namespace QuarnCore;
using namespace QuarnCore::EventTrigger;

namespace {

// Goes into the listing without FormatText, so the {Name} in it keeps its braces.
constexpr std::string_view kNodesIntroduction = R"(# Nodes of the scene scripts

The events of scenes and units are written with these nodes. In XML, an element has the full name of its node as its
`type`, and holds an element for each field that is not to keep its default. Each node here has its base, its place in
the editor's menu, and the sentence that it reads as, in which `{Name}` stands for the field of that name. A field of a
family, such as `IntegerValue`, takes every node of that family. Records of the game data, such as `LaunchEffect`, stand
in [zone-data.md](zone-data.md).

Three orders do something else than their names say: `ManualUnitMoveAction` goes straight and ends at a wall, and finds its
way only within a `ManualUnitControlQueue`; `NpcSetGuardPosition` sends nobody there at once; `FlagOpenAction` switches a
gate on, which shuts it, and `FlagCloseAction` opens it.

The client shows nothing of `SendChatMessage`, `BubbleTalk`, `ShowMessageBox` and `ChangeBGMAction`, and runs no script for
`RunClientScriptFileAction` and `RunScriptCodeAction`: these are for other hosts. Only a text with `guaji` in the last one
reaches its scripts, as the event `Event.Battle.GuaJiState`.
)";

constexpr std::string_view kMembersIntroduction = R"(
## Members that scripts read by name

The nodes after "Read by" take such a name as their `FieldName`: those for integers read all kinds of up to 32 bits, those
for reals also `Double`. A class has the members of its base, too.
)";

// Without the colours.
std::string SentenceOf(const Type& node) {
  const auto* mark = node.FindMark<SentenceAttribute>();
  if (!mark) return {};
  // The format may be text mixed with elements, and a document needs a single root, so one is put
  // around it. What is kept is the text alone.
  const auto document = Xml::XmlUtil::FromString(FormatText("<doc>{0}</doc>", mark->Format), true);
  return Xml::XmlUtil::GetXmlNodeText(document->document_element());
}

// Also for the parts that nodes hold, which have neither menu nor sentence.
std::string HeadOfNode(const Type& type) {
  // Enumerations leave here, before a base is asked for. The other types must have one, as the
  // next line dereferences it.
  if (type.IsEnum()) return "enumeration";
  std::string text = "base " + TypeText(*type.BaseType());
  // A mark without a category gives no menu place. With the category Unit and the label Move, the
  // head goes on with: menu "Unit / Move".
  if (const auto* desc = type.FindMark<DescAttribute>(); desc && !desc->Category.empty()) {
    text += FormatText(", menu \"{0} / {1}\"", desc->Category, desc->Desc);
  }
  if (const std::string sentence = SentenceOf(type); !sentence.empty()) text += FormatText(", reads \"{0}\"", sentence);
  return text;
}

std::string NodeText(const Type& type) {
  std::string text = FormatText("\n### {0}\n{1}\n", Xml::XmlSerializer::EncodeTypeName(type), HeadOfNode(type));
  const Any node = type.Create();
  // The fields' defaults are read from the object made above, which FieldText gets as the owner.
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, false)) {
    text += FieldText(field->Name, *field, node) + "\n";
  }
  return text + EnumValuesText(type);
}

// Everything that the catalogues of the core and of the zone can create, by name.
ArrayList<const Type*> NodeTypes() {
  ArrayList<const Type*> types;
  for (const char* module : {"QuarnCore.EventTrigger", "QuarnCore.GameData.EventTrigger"}) {
    for (const auto type : Required(Reflection::ReflectionUtil::ExistAssembly(module)).Types) {
      // NodeText makes an object of what it gets, so abstract types can't come along.
      if (!type().IsAbstract()) types.Add(&type());
    }
  }
  std::ranges::sort(types, TypeComparer());
  return types;
}

// Each node stands in the first group that it fits.
std::string NodeGroups(const ValueNameSpace& names, ArrayList<const Type*> nodes) {
  // The order decides where a type goes: the four fixed kinds come before the value families, and
  // Any, which takes what is left, has to stay last. Put first, it would draw the nodes of the
  // other groups to itself.
  std::vector<std::pair<std::string, const Type*>> groups = {{"Triggers", &TypeOf<AbstractTrigger>()},
                                                             {"Conditions", &TypeOf<AbstractCondition>()},
                                                             {"Actions", &TypeOf<AbstractAction>()},
                                                             {"Local variables", &TypeOf<EventLocalVar>()}};
  for (const auto& family : names.DescTypes()) {
    groups.emplace_back("Values: " + TypeText(*family.BaseType.DataType), family.BaseType.DataType);
  }
  groups.emplace_back("Parts of nodes", &TypeOf<Any>());

  std::string text;
  for (const auto& [heading, kind] : groups) {
    std::string group;
    // The list is this function's own copy, so a node that has been written can be struck out with
    // null, and the caller's list stays whole for MembersText. The loop needs the reference, or
    // the null would not reach the list.
    for (const Type*& node : nodes) {
      if (!node || !kind->Accepts(*node)) continue;
      group += NodeText(*node);
      node = nullptr;
    }
    // A family whose nodes have all gone to earlier groups gets no heading.
    if (!group.empty()) text += "\n## " + heading + "\n" + group;
  }
  return text;
}

// The nodes with a field for the name of a member of such an object.
std::string ReadersOf(const Type& owner, const ArrayList<const Type*>& nodes) {
  std::string readers;
  for (const Type* node : nodes) {
    // OwnFields leaves out what a node inherits, so a node is found by a field that it declares
    // itself. The mark fits if it names the owner's class or a base of it.
    for (const FieldInfo& field : node->OwnFields()) {
      const auto* mark = field.Get<ObjectMemberNameAttribute>();
      if (mark && mark->BaseOwnerType().Accepts(owner)) readers += (readers.empty() ? "" : ", ") + TypeText(*node);
    }
  }
  return readers;
}

using Members = ArrayList<Ref<const Reflection::MemberDescAttribute>>;

// By name; none for a class whose members can't be read.
Members MembersOf(const ValueNameSpace& names, const Type& owner) {
  Members members;
  // Fields are looked up by the kind of their value, and the four results are joined. A kind may
  // have no map for this class.
  for (const Type* kind : {&TypeOf<int32_t>(), &TypeOf<float>(), &TypeOf<std::string>(), &TypeOf<bool>()}) {
    if (const auto map = names.Fields().GetFields(owner, *kind)) members.AddRange(map->Fields());
  }
  std::ranges::stable_sort(members, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
  return members;
}

// The names of its bases and its own: sorted by them, a class comes after its base.
std::string Lineage(const Type& type) {
  // The recursion ends at the type without a base. If B derives from the root A, the keys are "A"
  // and "A B", and the shorter one sorts first. The space sorts before letters, digits and dots,
  // so "A B" also stays ahead of a class "AB" and a family isn't torn apart.
  return (type.BaseType() ? Lineage(*type.BaseType()) + " " : "") + type.FullName();
}

std::string MembersText(const ValueNameSpace& names, const Type& owner, const ArrayList<const Type*>& nodes) {
  const Members members = MembersOf(names, owner);
  if (members.Count() == 0) return {};
  std::string text = FormatText("\n### {0}\n", owner.FullName());
  const Type* base = owner.BaseType();
  while (base && MembersOf(names, *base).Count() == 0) base = base->BaseType();
  // The base named here is the nearest ancestor with readable members. Readers are given where
  // there is none, so a derived class leads to them through its base's entry.
  text += base ? FormatText("base {0}\n", TypeText(*base)) : FormatText("Read by {0}\n", ReadersOf(owner, nodes));
  for (const auto& member : members) {
    // A declaring type that accepts the base is the base itself or stands above it, so this member
    // is already in an earlier entry.
    if (base && member->DataField->DeclaringType->Accepts(*base)) continue;
    text += FormatText("- {0}: {1}\n", member->Name(), TypeText(*member->FieldType));
  }
  return text;
}

}  // namespace

std::string SceneNodesReference() {
  Reflection::ReflectionUtil::RegistAssembly(Game3D::Host::ZoneHostTypes());
  const ValueNameSpace& names = GameData::EventTrigger::ZoneEventNameSpace::Instance();
  const auto nodes = NodeTypes();
  std::string text(kNodesIntroduction);
  text += NodeGroups(names, nodes);
  text += kMembersIntroduction;
  auto owners = Reflection::ReflectionUtil::GetAllTypes();  // in an order that depends on what was started before
  std::ranges::sort(owners, {}, [](const Type* type) { return Lineage(*type); });
  // Types without readable members add an empty text.
  for (const Type* owner : owners) text += MembersText(names, *owner, nodes);
  return text;
}

}  // namespace Reference
