#pragma once

#include <optional>

#include "core/disposable.h"
#include "core/errors.h"
#include "sync/bit_set_fields.h"

namespace QuarnCore::Components {

// The number under which a component class is known at both ends of a zone. Derived classes share it.
struct ComponentTagAttribute : Attribute {
  constexpr ComponentTagAttribute(int32_t tag, std::string_view desc) : Tag(tag), Desc(desc) {
    if (tag < 0) throw ArgumentError("tag must >= 0");
  }
  constexpr std::string_view AttributeName() const override { return "ComponentTagAttribute"; }

  int32_t Tag;
  std::string_view Desc;
};

// What a ComponentCollection holds: a described class whose objects are disposed by the collection.
class IComponent : public Object, public Disposable {};

// A component with fields that travel by themselves to the component with the same tag at the other end.
class IDataSyncComponent : public IComponent {
 public:
  const Ref<DiffTrackingBitSetFields> SyncableFields = New<DiffTrackingBitSetFields>();

  // -1 for a class without a tag.
  int32_t Tag() const;
  // Never true without a tag.
  bool EnableSyncableFields() const { return mEnableSyncableFields && Tag() >= 0; }
  void SetEnableSyncableFields(bool value) { mEnableSyncableFields = value; }

  // Takes over the fields that this component accepts; see DiffTrackingBitSetFields::Merger.
  void MergerFields(const BitSetFields& fields, bool flushNow);
  void SetFieldsDirty() { SyncableFields->SetAllDirty(); }

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Components.IDataSyncComponent", Base<Object>);
  }

 protected:
  void Disposing() override {}
  virtual bool IsOverrideFieldFromRemote(int32_t index, const Any& value) = 0;
  // Called after each accepted field.
  virtual void OnFieldChangedFromRemote(int32_t) {}

 private:
  mutable std::optional<int32_t> mTag;
  bool mEnableSyncableFields = true;
};

}  // namespace QuarnCore::Components
