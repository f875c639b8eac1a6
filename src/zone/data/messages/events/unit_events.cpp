/*
 * Describes the events for changes of a unit's state and does the work that some need around the
 * wire. An effect is swapped for its serial number before writing and looked up again after
 * reading. Time lines are compared with the states last stored, so that a caller can tell whether
 * there is anything new to send.
 */
#include "zone/data/messages/events/unit_events.h"

#include "core/time/time_expire.h"
#include "zone/data/messages/events/serial_references.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_STREAMED(UnitEffectEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitEffectEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x810D));
  QUARN_FIELD(effect, Mark::NotWritten);
  QUARN_FIELD(effect_sn, WireAs::VU32());
}

// The record itself stays behind. A null effect leaves effect_sn as it was, which is 0 in a fresh
// event.
void UnitEffectEvent::BeforeWrite(const TemplateManager&) {
  NoteSerial(effect, effect_sn);
}
// Needs effect_sn to have been read, and leaves the effect null when the receiver's templates lack
// that number.
void UnitEffectEvent::EndRead(const TemplateManager& templates) {
  ResolveSerial(templates, effect_sn, effect);
}

QUARN_DESCRIBE_STREAMED(UnitDoActionEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitDoActionEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x810E));
  QUARN_FIELD(ActionName);
}

QUARN_DESCRIBE_STREAMED(UnitSyncMultiTimeLine) {
  d.Class("QuarnCore.GameData.Zone.UnitSyncMultiTimeLine", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8116));
  QUARN_FIELD(timelines);
}

bool UnitSyncMultiTimeLine::Update(std::span<const MultiTimeLine* const> lines) {
  const auto count = static_cast<int32_t>(lines.size());
  if (!timelines) timelines = New<ArrayList<bool>>(count);
  ArrayList<bool>& states = *timelines;
  // Must be taken before the resizing below, which makes the counts equal. Going from 5 lines to 3
  // is a change even if the first 3 states stay the same; the next line then removes 2 entries
  // from index 3.
  bool changed = states.Count() != count;
  if (states.Count() > count) states.RemoveRange(count, states.Count() - count);
  while (states.Count() < count) states.Add(false);
  for (int32_t i = 0; i < count; ++i) {
    const bool enabled = lines[i]->Enable();
    // Stores the new state and compares it with the old one in a single step. The |= doesn't
    // short-circuit, so later states are stored even after a change was found.
    changed |= std::exchange(states[i], enabled) != enabled;
  }
  return changed;
}

QUARN_DESCRIBE_STREAMED(UnitJumpEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitJumpEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x811E));
  QUARN_FIELD(ZSpeed);
  QUARN_FIELD(ZLimit);
  QUARN_FIELD(ZGravity);
}

QUARN_DESCRIBE_STREAMED(UnitVisibleChangedEvent) {
  d.Class("QuarnCore.GameData.Zone.UnitVisibleChangedEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8125));
  QUARN_FIELD(data, WireAs::OrNone());
}

QUARN_DESCRIBE_STREAMED(PauseStateChangeEvent) {
  d.Class("QuarnCore.GameData.Zone.PauseStateChangeEvent", Base<ObjectEvent>, IO::MessageTypeAttribute(0x8127));
  QUARN_FIELD(Pause);
}

}  // namespace QuarnCore::GameData::Zone
