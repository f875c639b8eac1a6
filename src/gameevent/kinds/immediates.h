#pragma once

#include "core/collections/array.h"
#include "gameevent/events/custom_event.h"

// The events that do one thing and succeed within their start.
namespace QuarnCore::GameEvent {

class ActionEvent : public CustomEvent {
 public:
  explicit ActionEvent(Action act = nullptr) : action_(std::move(act)) {}

  QUARN_DESCRIBED(ActionEvent);

 protected:
  void OnStart() override;
  void OnStop() override { action_ = nullptr; }

 private:
  Action action_;
};

// Ends its parent with the given outcome.
class StopParentEvent : public CustomEvent {
 public:
  bool Success = false;
  UnionValue ParentOutput;
  Text Reason;

  QUARN_DESCRIBED(StopParentEvent);

 protected:
  void OnStart() override;
};

// `Value` is true in `Percent` of a hundred cases.
class RandomPercentEvent : public CustomEvent {
 public:
  explicit RandomPercentEvent(int32_t percent = 0) : Percent(percent) {}

  int32_t Percent;
  bool Value = false;

  QUARN_DESCRIBED(RandomPercentEvent);

 protected:
  void OnStart() override;
};

// From `Min` to below `Max`; `Min` when they are equal. Fails when `Min` is the greater.
class RandomIntegerEvent : public CustomEvent {
 public:
  int32_t Min = 0;
  int32_t Max = 0;
  int32_t Value = 0;

  QUARN_DESCRIBED(RandomIntegerEvent);

 protected:
  void OnStart() override;
};

// From 0 to 1.
class RandomSingleEvent : public CustomEvent {
 public:
  float Value = 0;

  QUARN_DESCRIBED(RandomSingleEvent);

 protected:
  void OnStart() override;
};

// Of the managers that the factory knows.
class GetAllEventManagerAddressEvent : public CustomEvent {
 public:
  Ref<Array<Text>> Addresses;

  QUARN_DESCRIBED(GetAllEventManagerAddressEvent);

 protected:
  void OnStart() override;
};

}  // namespace QuarnCore::GameEvent
