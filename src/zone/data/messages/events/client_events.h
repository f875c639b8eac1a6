/*
 * Holds the orders that move the camera and halt or scale the time, as plain values set by a
 * constructor and then streamed. Each can travel alone or as an element of a ClientEventQueue,
 * whose list takes any ClientEvent. Nothing in them acts by itself; the receiver has to carry them
 * out.
 */
#pragma once

#include "zone/data/messages/message.h"

// How a scene directs the camera and the time of a client's view.
namespace QuarnCore::GameData::Zone {

// At the named target, or at the point.
struct LookAtEvent : ClientEvent {
  // Name and point both travel, and no flag says which one counts, so the receiver has to choose
  // from the values.
  Text target;
  float x = 0;
  float y = 0;

  LookAtEvent() = default;
  LookAtEvent(Text target, float x, float y) : target(std::move(target)), x(x), y(y) {}
  QUARN_STREAMED(LookAtEvent);
};

struct ChangeTimeScaleEvent : ClientEvent {
  // In percent, so half speed is 50 and not 0.5.
  float TimeScalePct = 100;

  ChangeTimeScaleEvent() = default;
  explicit ChangeTimeScaleEvent(float pct) : TimeScalePct(pct) {}
  QUARN_STREAMED(ChangeTimeScaleEvent);
};

struct GamePauseEvent : ClientEvent {
  // Seconds with fractions, unlike the TimeMS fields of the camera events: 2500 there is 2.5 here.
  float Seconds = 0;

  GamePauseEvent() = default;
  explicit GamePauseEvent(float sec) : Seconds(sec) {}
  QUARN_STREAMED(GamePauseEvent);
};

struct GameResumeEvent : ClientEvent {
  QUARN_STREAMED(GameResumeEvent);
};

struct CameraMoveToEvent : ClientEvent {
  float MoveSpeedSec = 1;
  int32_t TimeMS = 0;
  float x = 0;
  float y = 0;

  CameraMoveToEvent() = default;
  // The arguments start with the point although the members start with the speed. The initializers
  // follow the order in which the members are declared.
  CameraMoveToEvent(float x, float y, float speed, int32_t timeMS) : MoveSpeedSec(speed), TimeMS(timeMS), x(x), y(y) {}
  QUARN_STREAMED(CameraMoveToEvent);
};

struct CameraFocusUnitEvent : ClientEvent {
  uint32_t ObjectID = 0;

  CameraFocusUnitEvent() = default;
  explicit CameraFocusUnitEvent(uint32_t oid) : ObjectID(oid) {}
  QUARN_STREAMED(CameraFocusUnitEvent);
};

struct CameraZoomToEvent : ClientEvent {
  float ZoomDistance = 10;
  float ZoomSpeedSec = 1;

  CameraZoomToEvent() = default;
  CameraZoomToEvent(float distance, float speed) : ZoomDistance(distance), ZoomSpeedSec(speed) {}
  QUARN_STREAMED(CameraZoomToEvent);
};

struct CameraRotateToEvent : ClientEvent {
  float RotateAngle = 10;
  float RotateSpeedSec = 1;

  CameraRotateToEvent() = default;
  CameraRotateToEvent(float angle, float speed) : RotateAngle(angle), RotateSpeedSec(speed) {}
  QUARN_STREAMED(CameraRotateToEvent);
};

struct CameraHoldEvent : ClientEvent {
  float x = 0;
  float y = 0;
  float z = 0;
  int32_t TimeMS = 0;

  CameraHoldEvent() = default;
  CameraHoldEvent(float x, float y, float z, int32_t timeMS) : x(x), y(y), z(z), TimeMS(timeMS) {}
  QUARN_STREAMED(CameraHoldEvent);
};

struct CameraResetEvent : ClientEvent {
  QUARN_STREAMED(CameraResetEvent);
};

// Several of them in order. More than 255 can't be written.
struct ClientEventQueue : ClientEvent {
  // The queue is a ClientEvent too, so the type lets one queue hold another.
  Ref<ArrayList<Ref<ClientEvent>>> EventQueue = New<ArrayList<Ref<ClientEvent>>>();

  QUARN_STREAMED(ClientEventQueue);
};

}  // namespace QuarnCore::GameData::Zone
