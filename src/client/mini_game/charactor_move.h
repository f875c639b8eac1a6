#pragma once

#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Runner {

// One of the crowd beside the game: it walks toward -z, gains five followers near -11 and, as each of those does, five
// more behind -20, and is gone behind -50.
class CharactorMove final : public Engine::Component {
 public:
  bool hasCopy1 = false;
  bool hasCopy2 = false;

  // `index` is the round, 1 or 2, which it and its copies then have behind them.
  void CopySelf(int32_t index, int32_t count);

  QUARN_DESCRIBED(CharactorMove);

 private:
  void OnStart() override;
  void OnUpdate() override;
};

}  // namespace QuarnCore::Client::Runner
