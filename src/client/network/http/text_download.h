#pragma once

#include <functional>
#include <string>

#include "engine/frame/routine.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Lets scripts download a text and open a mail link. A scene puts it on an object.
class BattleData final : public Engine::Component {
 public:
  using OnText = std::function<void(const std::string& text)>;

  // The one that was created last, unless a script has set another.
  static Ref<BattleData> Inst();
  static void SetInst(Ref<BattleData> instance);

  // One of the two is called in a later frame, after 30 seconds at most. A byte-order mark stays in the text.
  void DownObject(const std::string& downurl, OnText callback, OnText errorback);
  // Opens the address, which alone counts; blanks and other letters that none may hold are escaped. A FormatError for
  // one that is not absolute.
  void SendEmail(const std::string& adress, const Text& sub, const Text& body);

  QUARN_DESCRIBED(BattleData);

 private:
  void OnCreate() override { SetInst(RefTo(this)); }
};

}  // namespace QuarnCore::Client
