/*
 * Fills the gaps between two object graphs, and compares flattened node trees. A Balancing walks
 * both graphs side by side: Objects goes through the fields, Field picks a treatment by the
 * declared type, and lists and arrays are brought to one length before their elements are walked
 * in pairs. Each public operation starts a Balancing of its own, whose Changed flag gathers what
 * happened at any depth and becomes the answer.
 */
#include "data/modeling/uml_utils.h"

#include <algorithm>
#include <typeinfo>

#include "data/xml/xml_util.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/walk_path.h"

namespace QuarnCore::Reflection::Modeling::UmlUtils {

namespace {

using Xml::XmlUtil::CloneObject;

const ListOps& OpsOf(const Any& list) {
  return Required(Required(list.GetType()).List());
}
int32_t CountOf(const Any& list) {
  return OpsOf(list).count(list.Address());
}
Any ElementOf(const Any& list, int32_t index) {
  return OpsOf(list).get(list.Address(), index);
}

// One balancing of two graphs.
class Balancing {
 public:
  bool Changed = false;

  void Objects(const Any& src, const Any& dst) {
    // These pairs are left as they are. A missing dst is covered by the type test, and one object
    // on both sides is alike already.
    if (!src || src.GetType() != dst.GetType() || !src.GetType()->IsClass() || src.Address() == dst.Address()) return;
    // The fields are walked inside the callback, so objects further down are entered while src is
    // still on the path.
    path_.Enter(src, [&] {
      for (const FieldInfo& field : InstanceFieldsOf(*src.GetType())) Field(field, src.Address(), dst.Address());
    });
  }

  void Arrays(Any& src, Any& dst) {
    if (!src || !dst) return CopyToTheMissing(src, dst);
    if (CountOf(src) != CountOf(dst)) {
      // The ties hold references, so assigning to `shorter` replaces the caller's own src or dst.
      // With 2 elements in src and 5 in dst, it is src that gets a new array.
      auto [shorter, longer] = CountOf(src) < CountOf(dst) ? std::tie(src, dst) : std::tie(dst, src);
      shorter = UmlBalancer::FillArray(longer, shorter);
      Changed = true;
    }
    Pairs(src, dst);
  }

  void Lists(const Any& src, const Any& dst) {
    // With equal counts the loop does not run. Unlike an array, a list grows in place, so the
    // caller's reference remains valid.
    auto [shorter, longer] = CountOf(src) < CountOf(dst) ? std::tie(src, dst) : std::tie(dst, src);
    for (int32_t i = CountOf(shorter); i < CountOf(longer); ++i) {
      // A copy, so that a later change to one graph does not show in the other.
      OpsOf(shorter).add(shorter.Address(), CloneObject(ElementOf(longer, i)));
      Changed = true;
    }
    Pairs(src, dst);
  }

 private:
  void Field(const FieldInfo& field, void* srcOwner, void* dstOwner) {
    const Type& type = field.FieldType();
    // Plain values and texts may differ without counting as a change.
    if (type.IsValueType() || type.IsString()) return;
    Any src = field.GetValue(srcOwner), dst = field.GetValue(dstOwner);
    if (type.Kind() == TypeKind::Array) {
      Arrays(src, dst);
    } else if (!src || !dst) {
      CopyToTheMissing(src, dst);
    } else if (type.List()) {
      Lists(src, dst);
    } else {
      Objects(src, dst);
    }
    // src and dst are local, so a new array or a copied object reaches its owner only by these
    // writes.
    field.SetValue(srcOwner, src);
    field.SetValue(dstOwner, dst);
  }

  void CopyToTheMissing(Any& src, Any& dst) {
    // With nothing on either side there is nothing to copy, and no change to report.
    if (!src && !dst) return;
    (src ? dst : src) = CloneObject(src ? src : dst);
    Changed = true;
  }

  void Pairs(const Any& src, const Any& dst) {
    // The count of src serves for both: the callers have made the lengths equal.
    for (int32_t i = 0; i < CountOf(src); ++i) Objects(ElementOf(src, i), ElementOf(dst, i));
  }

  WalkPath path_;
};

bool SameNode(const Ref<UmlNode>& first, const Ref<UmlNode>& second) {
  const UmlNode &a = *first, &b = *second;
  // Equal dynamic types also make the static_cast below valid.
  if (typeid(a) != typeid(b) || a.Name != b.Name) return false;
  const auto* value = dynamic_cast<const UmlValueNode*>(&a);
  return !value || value->OwnerIndexer() == static_cast<const UmlValueNode&>(b).OwnerIndexer();
}

}  // namespace

void ListElements(const Ref<UmlNode>& node, NodeList& list) {
  // The node goes before its children, and these come in name order, so trees of one structure
  // give the same sequence.
  list.Add(node);
  for (const auto& child : node->ChildNodes()) ListElements(child, list);
}

NodeList ListElements(const UmlDocument& root) {
  NodeList list;
  ListElements(root.DocumentElement, list);
  return list;
}

bool StructEquals(const NodeList& a, const NodeList& b) {
  return std::ranges::equal(a, b, &SameNode);
}

bool UmlBalancer::StructEquationBalancer(const Any& src, const Any& dst) {
  Balancing balancing;
  balancing.Objects(src, dst);
  return balancing.Changed;
}

bool UmlBalancer::BalanceArray(Any& src, Any& dst) {
  Balancing balancing;
  balancing.Arrays(src, dst);
  return balancing.Changed;
}

bool UmlBalancer::BalanceList(const Any& src, const Any& dst) {
  Balancing balancing;
  balancing.Lists(src, dst);
  return balancing.Changed;
}

Any UmlBalancer::FillArray(const Any& longer, const Any& shorter) {
  Any filled = OpsOf(longer).createLike(longer.Address());
  // With 5 and 2 elements, places 0 and 1 take the shorter one's own elements, not copies, and
  // places 2 to 4 take copies from the longer one.
  for (int32_t i = 0; i < CountOf(longer); ++i)
    OpsOf(filled).set(filled.Address(), i,
                      i < CountOf(shorter) ? ElementOf(shorter, i) : CloneObject(ElementOf(longer, i)));
  return filled;
}

}  // namespace QuarnCore::Reflection::Modeling::UmlUtils
