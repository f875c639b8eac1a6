#pragma once

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "core/disposable.h"
#include "reflection/any.h"

namespace QuarnCore::Game3D::Helper {

// Makes a value none if it could lead to an object of a zone. Numbers, texts, positions and lists of them stay.
void DropObject(Any& value);

// Named values that designers attach to a zone or to something in it, and that its scripts read. Keys compare exactly.
class AttributesObject : public Disposable {
 public:
  bool IsAttribute(const Text& key) const { return key && mAttributes.ContainsKey(*key); }
  // A key that is none is an ArgumentNullError.
  void SetAttribute(const Text& key, Any value);
  // None for an unknown key.
  Any GetAttribute(const Text& key) const { return key ? mAttributes.Get(*key) : Any(); }
  // A value of another kind is an InvalidCastError.
  template <class T>
  T GetAttributeAs(const Text& key) const {
    return GetAttribute(key).As<T>();
  }
  // The value it had.
  Any RemoveAttribute(const Text& key) { return key ? mAttributes.RemoveByKey(*key) : Any(); }
  // Each is "key = value", or a key alone, whose value is none.
  void BindAttributes(const Ref<Array<Text>>& attrs);

 protected:
  AttributesObject() = default;
  void Disposing() override { mAttributes.Clear(); }
  void DropObjects() {
    for (Any& value : mAttributes.Values()) DropObject(value);
  }

 private:
  HashMap<std::string, Any> mAttributes;  // takes no room until the first is set
};

}  // namespace QuarnCore::Game3D::Helper
