#pragma once

#include <cstdio>
#include <optional>
#include <string>

namespace Program {

// What a game's scripts can ask of the program, by firing an event of the client's bus:
//
//   "Program.Say"      {text}     a line on standard output
//   "Program.Picture"  {name}     the screen at the end of this frame, as "<name>.png" in the folder of pictures. The
//                                 run goes on without one that can't be written, and ends as a failure
//   "Program.Fail"     {reason}   ends the run as a failure
//
// It listens as long as the engine lives, which it must outlive.
class ScriptRequests {
 public:
  ScriptRequests(std::string pictureFolder, std::FILE* output)
      : pictureFolder_(std::move(pictureFolder)), output_(output) {}

  void Listen();
  // Ends the run after this frame.
  void Fail(const std::string& reason);
  void FailStart(const std::string& reason) { Fail("The game could not start: " + reason); }
  // The first reason that was given.
  const std::optional<std::string>& Failure() const { return failure_; }
  // Says where the pictures are, if there are any.
  void TellOfPictures() const;

 private:
  void Say(const std::string& text) const;
  void TakePicture(const std::string& name);

  const std::string pictureFolder_;
  std::FILE* const output_;
  std::string pictureNames_;
  std::optional<std::string> failure_;
};

}  // namespace Program
