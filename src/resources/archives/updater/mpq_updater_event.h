#pragma once

#include <exception>
#include <string>

#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore::MPQ::Updater {

class MPQUpdater;

struct MPQUpdaterEvent {
  static constexpr int32_t TYPE_COMPLETE = 1;
  static constexpr int32_t TYPE_VALIDATING = 2;
  static constexpr int32_t TYPE_DOWNLOADING = 3;
  static constexpr int32_t TYPE_UNZIP = 4;
  static constexpr int32_t TYPE_ERROR = -1;
  static constexpr int32_t TYPE_NOT_ENOUGH_SPACE = -2;

  std::string ToString() const {
    return "Code=" + std::to_string(EventType) + (Message ? "\n" + *Message : Cause ? "\n" + MessageOf(Cause) : "");
  }

  int32_t EventType = 0;
  Text Message = {};
  std::exception_ptr Cause = {};
};

class MPQUpdaterListener {
 public:
  virtual ~MPQUpdaterListener() = default;
  // On the thread that calls the updater's `Update`.
  virtual void onEvent(MPQUpdater& updater, const MPQUpdaterEvent& e) = 0;
};

}  // namespace QuarnCore::MPQ::Updater
