/*
 * Holds values by slot, with a mask that tells which slots are present. A bit is on exactly when
 * the map has that index, and every change keeps the two in step. The tracking class lays a second
 * set of changes over the committed one: reads try the changes first, SetField writes to them, and
 * Flush moves them down.
 */
#include "sync/bit_set_fields.h"

#include "io/input_stream.h"
#include "io/output_stream.h"
#include "io/tagged/tagged_values.h"

namespace QuarnCore {

bool BitSetFields::ExistsField(int32_t index) const {
  return mMask.Get(index);
}

bool BitSetFields::SetField(int32_t index, Any value) {
  if (mMask.Get(index)) {
    Any& held = mFields.at(index);
    if (held == value) return false;
    held = std::move(value);
  } else {
    // Clearing the bit grows the mask, or rejects a negative index, before the map is touched.
    // Turning it on after the emplace then needs no more memory, so a failure at any step leaves
    // mask and map agreeing.
    mMask.Set(index, false);  // may fail
    mFields.emplace(index, std::move(value));
    mMask.Set(index, true);
  }
  return true;
}

bool BitSetFields::TryGetField(int32_t index, Any& value) const {
  const bool present = mMask.Get(index);
  value = present ? mFields.at(index) : Any();
  return present;
}

void BitSetFields::Clear() {
  mMask.Clear();
  mFields.clear();
}

void BitSetFields::WriteExternal(IO::IOutputStream& output) const {
  mMask.WriteExternal(output);
  // The map goes in ascending order, the order in which ReadExternal walks the mask, so values
  // travel without their index.
  for (const auto& [index, value] : mFields) IO::PutDataOrNone(output, value);
}

void BitSetFields::ReadExternal(IO::IInputStream& input) {
  BitSetVector mask(0);
  mask.ReadExternal(input);
  Slots fields;
  // The bound comes from the capacity of the mask and may exceed its length; Get reads the rest as
  // off.
  for (int32_t index = 0; index < mask.CurrentBitCount(); ++index) {
    if (mask.Get(index)) fields.emplace_hint(fields.end(), index, input.GetData());
  }
  mMask = std::move(mask);
  mFields = std::move(fields);
}

bool DiffTrackingBitSetFields::ExistsField(int32_t index) const {
  return (mChanged && mChanged->ExistsField(index)) || BitSetFields::ExistsField(index);
}

bool DiffTrackingBitSetFields::TryGetField(int32_t index, Any& value) const {
  return (mChanged && mChanged->TryGetField(index, value)) || BitSetFields::TryGetField(index, value);
}

bool DiffTrackingBitSetFields::SetField(int32_t index, Any value) {
  Any newest;
  // Compared with the newest value, not the committed one: after 5 is committed and 7 set, setting
  // 5 again is a change. Setting none in an absent slot is one too.
  if (TryGetField(index, newest) && newest == value) return false;
  const Ref<BitSetFields> changed = mChanged ? mChanged : New<BitSetFields>();
  changed->SetField(index, std::move(value));  // may fail
  // Stored after the set succeeded, so a failure can't leave an empty set of changes where null is
  // expected.
  mChanged = changed;
  return true;
}

Ref<BitSetFields> DiffTrackingBitSetFields::Flush() {
  // Detached first, so the caller owns the message and later changes start a new one.
  const Ref<BitSetFields> changed = std::exchange(mChanged, nullptr);
  Any value;
  for (int32_t index = 0; changed && index < changed->CurrentBitCount(); ++index) {
    if (changed->TryGetField(index, value)) SetFieldInternal(index, value);
  }
  return changed;
}

void DiffTrackingBitSetFields::SetAllDirty() {
  // After this the committed slots are complete, and `pending` remembers which of them were not
  // yet reported. With slot 1 holding 5, slot 2 none since long ago and slot 3 just set to none,
  // slots 1 and 3 are reported.
  const Ref<BitSetFields> pending = Flush();
  auto all = New<BitSetFields>();
  Any value;
  for (int32_t index = 0; index < CurrentBitCount(); ++index) {
    // A peer that has no value needs none, unless it still holds an older one.
    if (TryGetField(index, value) && (!value.IsNull() || (pending && pending->ExistsField(index)))) {
      all->SetField(index, value);
    }
  }
  if (!all->IsEmpty()) mChanged = all;
}

void DiffTrackingBitSetFields::Merger(const BitSetFields& other, bool flushNow, const CheckMergerHandler& accept,
                                      const OnFieldChangedHandler& changed) {
  if (!changed) throw ArgumentNullError("changed");
  Any value;
  for (int32_t index = 0; index < other.CurrentBitCount(); ++index) {
    if (!other.TryGetField(index, value) || (accept && !accept(index, value))) continue;
    // A value committed here lies beneath a pending change of the same slot, which readers see
    // until it is flushed. The callback comes after the store, so it can read the slot.
    flushNow ? SetFieldInternal(index, value) : SetField(index, value);
    changed(index);
  }
}

}  // namespace QuarnCore
