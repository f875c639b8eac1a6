/*
 * Codes the two messages that carry other messages, and passes the codec's hooks on to what they
 * hold. On the way out BeforeWrite prepares the contents before WriteExternal puts them; on the
 * way in EndRead finishes them after ReadExternal. Without this forwarding the inner messages
 * would miss their hooks, since the codec sees only the pack.
 */
#include "zone/data/messages/packs.h"

#include <cstdio>

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(PackAction) {
  d.Class("QuarnCore.GameData.Zone.PackAction", Base<ObjectAction>, IO::MessageTypeAttribute(0x8606));
  QUARN_FIELD(actions);
}

void PackAction::WriteExternal(IO::IOutputStream& output) const {
  output.PutListAny(actions);
}

void PackAction::ReadExternal(IO::IInputStream& input) {
  // A fresh list, so nothing from an earlier use is mixed with what is read.
  actions = New<ArrayList<Ref<Action>>>();
  for (int32_t left = input.GetCount(); left > 0; --left) actions->Add(input.GetObj<Action>());
}

void PackAction::BeforeWrite(const TemplateManager& templates) {
  if (!actions) return;
  for (const auto& action : *actions) {
    if (action) action->BeforeWrite(templates);
  }
}

// Needs no check of the list itself, unlike BeforeWrite, because ReadExternal has just made it.
// Single entries may still be null.
void PackAction::EndRead(const TemplateManager& templates) {
  for (const auto& action : *actions) {
    if (action) action->EndRead(templates);
  }
}

QUARN_DESCRIBE(PackEvent) {
  d.Class("QuarnCore.GameData.Zone.PackEvent", Base<Event>, IO::MessageTypeAttribute(0x8607));
  QUARN_FIELD(sequenceNo);
}

void PackEvent::WriteExternal(IO::IOutputStream& output) const {
  WireAs::CheckCount(output, events.Count());
  output.PutVU64(sequenceNo);
  output.PutVU32(static_cast<uint32_t>(events.Count()));
  for (const Element& element : events) {
    // An encoded element already has its head and body, so its bytes go out as they are, and the
    // reader cannot tell it from one encoded here.
    element.encoded ? output.PutRawData(element.encoded->Bytes()) : output.PutObj(element.message);
  }
}

void PackEvent::ReadExternal(IO::IInputStream& input) {
  sequenceNo = input.GetVU64();
  const uint32_t count = input.GetVU32();
  WireAs::CheckCount(input, count);
  events.Clear();
  try {
    for (uint32_t i = 0; i < count; ++i) events.Add(input.GetObj<Protocol::IMessage>());
  } catch (const std::exception& error) {
    // The error is printed and then passed on, so the pack still fails as a whole.
    std::puts(error.what());
    throw;
  }
}

void PackEvent::BeforeWrite(const TemplateManager& templates) {
  for (const Element& element : events) {
    // An element is known only as an IMessage, so the cast finds those that have hooks. One held
    // as bytes can no longer be changed by a hook.
    if (const auto message = As<BattleMessage>(element.message)) message->BeforeWrite(templates);
  }
}

void PackEvent::EndRead(const TemplateManager& templates) {
  for (const Element& element : events) {
    if (const auto message = As<BattleMessage>(element.message)) message->EndRead(templates);
  }
}

std::string PackEvent::ToString() const {
  return "PackEvent: no=" + std::to_string(sequenceNo);
}

}  // namespace QuarnCore::GameData::Zone
