#pragma once

#include "core/collections/array_list.h"
#include "gameevent/events/base_event.h"

namespace QuarnCore::GameEvent {

// Ends when no child is left to run, also when it has none: with success unless a child has failed. Children may be
// added until its first update.
class CompositeEvent : public BaseEvent {
 public:
  QUARN_DESCRIBED(CompositeEvent);

 protected:
  CompositeEvent() = default;

  void OnUpdate(int32_t ms) override;
  void OnChildStop(BaseEvent& e) override;

 private:
  void StopIfChildrenStopped();

  bool updated_ = false;
};

// Runs all children at the same time.
class ParallelEvent : public CompositeEvent {
 public:
  QUARN_DESCRIBED(ParallelEvent);
};

// Runs all children until `SuccessCount` of them have succeeded. The others are then stopped with success, and listed.
class SelectorEvent : public CompositeEvent {
 public:
  explicit SelectorEvent(int32_t count = 1) : SuccessCount(count) {}

  int32_t SuccessCount;
  Ref<ArrayList<int32_t>> SuccessEventsID;

  QUARN_DESCRIBED(SelectorEvent);

 protected:
  void OnChildStop(BaseEvent& e) override;
};

// Runs one child after the other, until one fails.
class SequenceEvent : public CompositeEvent {
 public:
  QUARN_DESCRIBED(SequenceEvent);

 protected:
  bool OnTryStartChild(BaseEvent& e) override;

 private:
  Ref<BaseEvent> lastRunningEvent_;
};

}  // namespace QuarnCore::GameEvent
