#pragma once

#include "core/streams/memory_stream.h"
#include "zone/data/messages/message.h"

// Several messages as one. The receiver handles each as if it had come alone; the hooks of the codec reach them all.
namespace QuarnCore::GameData::Zone {

struct PackAction : ObjectAction {
  Ref<ArrayList<Ref<Action>>> actions = New<ArrayList<Ref<Action>>>();

  using ObjectAction::ObjectAction;
  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(PackAction);
};

struct PackEvent : Event, SystemMessage {
  // A message, or the head and body of one that was encoded with the same settings before. Reading gives messages only.
  struct Element {
    Ref<Protocol::IMessage> message;
    Ref<IO::MemoryStream> encoded;

    template <std::derived_from<Protocol::IMessage> M>
    Element(Ref<M> message) : message(std::move(message)) {}
    Element(Ref<IO::MemoryStream> encoded) : encoded(std::move(encoded)) {}
  };

  uint64_t sequenceNo = 0;
  ArrayList<Element> events;

  std::string ToString() const;
  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(PackEvent);
};

}  // namespace QuarnCore::GameData::Zone
