/*
 * Carries out what scripts ask for by event: a line of output, a picture of the screen or a failed
 * end. Listen subscribes the handlers, which get their text through On. The first failure and the
 * names of saved pictures are kept for the end of the run.
 */
#include "script_requests.h"

#include <cstdio>
#include <functional>

#include "client/events/event_manager.h"
#include "engine/pictures/capture.h"
#include "engine/platform/application.h"
#include "files/join_inside.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"

namespace Program {

using namespace QuarnCore;

namespace {

// Expects the event's arguments as a map in the second item of its data. The handler captures by
// copy because it outlives this call.
void On(const std::string& event, const std::string& key, const std::function<void(const std::string&)>& handle) {
  Client::EventManager::Subscribe(event, [=](const Client::EventManager::ResponseData& fired) {
    std::string text;
    if (!fired.data.at(1).As<Ref<HashMap<Any, Any>>>()->Get(key).TryGet(text)) {
      throw ArgumentError(event + " needs the text \"" + key + "\"");
    }
    handle(text);
  });
}

}  // namespace

void ScriptRequests::Listen() {
  On("Program.Say", "text", [this](const std::string& text) { Say(text); });
  On("Program.Picture", "name", [this](const std::string& name) { TakePicture(name); });
  On("Program.Fail", "reason", [this](const std::string& reason) { Fail(reason); });
}

void ScriptRequests::Say(const std::string& text) const {
  std::fprintf(output_, "%s\n", text.c_str());
  // A pipe is normally buffered in blocks, so without the flush a reader would get the lines late,
  // and an immediate exit could lose them.
  std::fflush(output_);
}

void ScriptRequests::Fail(const std::string& reason) {
  // A later reason is ignored, though it still asks to quit.
  if (!failure_) failure_ = reason;
  Engine::Application::Quit();
}

void ScriptRequests::TakePicture(const std::string& name) {
  // What these two calls throw goes to whoever fired the event; the later errors are caught at the
  // frame's end.
  const std::string file = IO::JoinInside(pictureFolder_, name + ".png");
  IO::CFiles::CreateFile(file);
  Engine::Capture::AtFrameEnd([=, this] {
    try {
      Engine::Capture::Save(*Engine::Capture::OfScreen(), file);
      // Added only after the save, so the final list names no picture that failed.
      pictureNames_ += " " + name + ".png";
    } catch (const std::exception& error) {
      if (!failure_) failure_ = error.what();
    }
  });
}

void ScriptRequests::TellOfPictures() const {
  if (!pictureNames_.empty()) Say("Pictures in " + pictureFolder_ + ":" + pictureNames_);
}

}  // namespace Program
