#pragma once

#include <functional>
#include <map>

#include "reflection/access/conversions.h"
#include "sync/bit_set.h"

namespace QuarnCore {

// Values by slot number, where each slot is absent or holds any value, none included. It is the unit in which the
// fields of zone objects travel.
class BitSetFields : public IO::IExternalizable {
 public:
  // The mask of the present slots as a BitSetVector, then each one's value with its tag, in slot order. What a peer
  // could not read travels as none.
  void WriteExternal(IO::IOutputStream& output) const override;
  void ReadExternal(IO::IInputStream& input) override;
  virtual bool ExistsField(int32_t index) const;
  // False when the slot already holds an equal value. Values of different kinds are never equal.
  virtual bool SetField(int32_t index, Any value);
  // False, and none, for an absent slot.
  virtual bool TryGetField(int32_t index, Any& value) const;

  // The value as a T, converted between numbers, booleans and texts where it is another; an InvalidCastError when it
  // can't be. The default of T for none and for an absent slot.
  template <class T>
  bool TryGetField(int32_t index, T& value) const {
    Any held;
    const bool present = TryGetField(index, held);
    value = T();
    if (held.IsNull() || held.TryGet(value)) return present;
    const Type& wanted = TypeOf<T>();
    if (!wanted.IsValueType() && !wanted.IsString())
      held.ThrowInvalidCast(wanted);  // a text is not parsed to an object
    value = CUtils::ConvertTo(held, wanted).template As<T>();
    return present;
  }
  template <class T>
  T GetField(int32_t index) const {
    T value;
    TryGetField(index, value);
    return value;
  }

  // No present slot lies at or beyond this.
  int32_t CurrentBitCount() const { return mMask.CurrentBitCount(); }
  bool IsEmpty() const { return mMask.IsEmpty(); }
  void Clear();

  const Type& RuntimeType() const override { return TypeOf<BitSetFields>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.BitSetFields", Base<IO::IExternalizable>);
  }

 private:
  using Slots = std::map<int32_t, Any>;

  BitSetVector mMask;
  // The present slots in order. The mask of a message may be long and nearly empty, so absent ones take no room.
  Slots mFields;
};

// Fields that keep what was changed apart from what was committed, until the changes are flushed into a message.
// Readers see the newest value. The written form holds the committed values only.
class DiffTrackingBitSetFields : public BitSetFields {
 public:
  using CheckMergerHandler = std::function<bool(int32_t index, const Any& value)>;
  using OnFieldChangedHandler = std::function<void(int32_t index)>;

  bool ExistsField(int32_t index) const override;
  // A slot set back to its committed value stays among the changes.
  bool SetField(int32_t index, Any value) override;
  using BitSetFields::TryGetField;
  bool TryGetField(int32_t index, Any& value) const override;

  // Commits the changes and hands them out; null when there are none.
  Ref<BitSetFields> Flush();
  // Sets the committed value, which the next flush does not report.
  bool SetFieldInternal(int32_t index, Any value) { return BitSetFields::SetField(index, std::move(value)); }
  // Makes the next flush report every slot that holds a value, and every change not yet reported.
  void SetAllDirty();
  // Takes over the present slots of `other` that `accept` lets through, and calls `changed` for each of them, equal
  // values included. With `flushNow` they are committed at once, else they are changes like any other.
  void Merger(const BitSetFields& other, bool flushNow, const CheckMergerHandler& accept,
              const OnFieldChangedHandler& changed);

  const Type& RuntimeType() const override { return TypeOf<DiffTrackingBitSetFields>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.DiffTrackingBitSetFields", Base<BitSetFields>);
  }

 private:
  Ref<BitSetFields> mChanged;  // null while there are no changes
};

}  // namespace QuarnCore
